import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { callOrderServer, type OrderServerCall, type UploadReply } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { signer } from './signature'

/** Keeps an uploaded signature with the provider's account. */
const sign = (optCode: string, fields: OrderServerCall): Change<{ id?: string }> => ({
  // Each try uploads the picture anew: whichever of them comes last shows the same hand.
  record: setsOnly(`${optCode} of ${signer().d_id}`, 'nothing'),
  send: () =>
    callOrderServer('dealer.frame.dealer', optCode, { dId: needed(signer().d_id, '没有服务商账号'), ...fields }),
})

export const signAgreement = ({ id }: UploadReply) => sign('addDealerQzImg', { qzImg: id })
export const signNotice = ({ id }: UploadReply) => sign('addDealerHHimg', { hhImg: id })
