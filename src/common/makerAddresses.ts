import { addresses } from './backend'

/** Addresses outside the backends that an operator can set; every visitor can read them. */
const env = import.meta.env

/** The web pages of the car-model service and of the questionnaire service. */
export const carModelPage: string = env.VITE_CAR_MODEL_URL || addresses.serverUrl + 'app/carModels/carSearch.html'
export const questionnairePage: string = env.VITE_QUESTIONNAIRE_URL || addresses.surveyUrl + 'applet/appletcapform.jsp'

/** What the https addresses on battery labels have in them: the warranty domain before "/?s=", or the look-up host. */
const warrantyDomain: string = env.VITE_WARRANTY_DOMAIN || ''
const lookupHost: string = env.VITE_LABEL_HOST || ''

/** Whether a scanned address stands on the maker's battery labels. Labels with a plain http address are all taken. */
export const isLabelAddress = (address: string) =>
  address.includes('http://') ||
  (Boolean(warrantyDomain) && address.includes('https://') && address.includes(`${warrantyDomain}/?s=`)) ||
  (Boolean(lookupHost) && address.includes(lookupHost))
