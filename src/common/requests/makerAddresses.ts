import { settings } from '@/app/settings'

/** The web pages of the car-model service and of the questionnaire service. */
export const carModelPage: string = settings.carModelUrl || settings.orderBase + 'app/carModels/carSearch.html'
export const questionnairePage: string = settings.questionnaireUrl || settings.formBase + 'applet/appletcapform.jsp'

/** Whether a scanned address stands on the maker's battery labels. Labels with a plain http address are all taken. */
export function isLabelAddress(address: string) {
  const { warrantyDomain, labelHost } = settings
  return (
    address.includes('http://') ||
    (Boolean(warrantyDomain) && address.includes('https://') && address.includes(`${warrantyDomain}/?s=`)) ||
    (Boolean(labelHost) && address.includes(labelHost))
  )
}
