/**
 * Whether the user's last tap still counts for the browser, which opens the camera only shortly after one. Old browsers
 * keep it to themselves.
 */
export const isTapFresh = () => navigator.userActivation?.isActive ?? false
