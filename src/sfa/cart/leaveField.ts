/** For a tap beside a count field: some phones leave the focus in it, and what was typed there must count. */
export const leaveField = (event: Event) => (event.currentTarget as HTMLElement).focus()
