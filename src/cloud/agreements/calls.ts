import type { Change } from '@/common/records/action'
import { callOrderServer, type OrderServerCall, type UploadReply } from '@/common/requests/backend'
import { signer } from './signature'

/** Keeps an uploaded signature with the provider's account; keeping it twice does no harm. */
const sign = (optCode: string, fields: OrderServerCall): Change<{ id?: string }> => ({
  send: () => callOrderServer('dealer.frame.dealer', optCode, { dId: signer().d_id ?? '', ...fields }),
})

export const signAgreement = ({ id }: UploadReply) => sign('addDealerQzImg', { qzImg: id })
export const signNotice = ({ id }: UploadReply) => sign('addDealerHHimg', { hhImg: id })
