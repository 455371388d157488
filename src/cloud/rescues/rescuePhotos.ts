import { orderFile } from '@/common/requests/backend'
import { joinedPhotos } from '@/cloud/jobs/photos'
import type { PhotoPlace } from '@/components/fields/photoSlots'
import type { OrderRescue } from '@/cloud/jobs/records'

/** The photos that prove a rescue, in the order in which they are asked for and shown. */
export const startPhotos: PhotoPlace[] = [
  { name: 'imgBill', label: '服务确认单', missing: '请上传服务确认单' },
  { name: 'imgVehicle', label: '车牌号', missing: '请上传车牌号照片' },
  { name: 'imgVin', label: '车架号', missing: '请上传车架号照片' },
  { name: 'imgPart', label: '局部搭电', missing: '请上传局部搭电照片' },
  { name: 'imgWhole', label: '全车搭电', missing: '请上传全车搭电照片' },
  { name: 'imgBoard', label: '仪表盘亮起', missing: '请上传仪表盘亮起照片' },
]
export const newBattery: PhotoPlace = { name: 'imgBattery', label: '新电池照片', missing: '请上传新电池照片' }
/** With a new battery there are three more. */
export const batteryPhotos: PhotoPlace[] = [
  { name: 'imgCard', label: '质保卡照片', missing: '请上传质保卡照片' },
  { name: 'imgPayment', label: '付款凭证照片', missing: '请上传付款凭证照片' },
  newBattery,
]
/** Places for what else is worth showing; their ids travel together. */
export const otherPhotos: PhotoPlace[] = ['img7', 'img8', 'img9'].map(name => ({ name, label: '其他补充' }))

function shown(rescue: OrderRescue, photos: PhotoPlace[], others: unknown) {
  const proofs = photos.map(({ name, label }) => ({ src: orderFile(rescue[name] ?? ''), label }))
  return [...proofs.filter(({ src }) => src), ...joinedPhotos(others, '其他补充')]
}

/** The photos that a finished rescue has. */
export const finishPhotos = (rescue: OrderRescue) => shown(rescue, [...startPhotos, ...batteryPhotos], rescue.imgOther)

/** Those of a battery change that followed days later. */
export const changePhotos = (rescue: OrderRescue) =>
  shown(rescue, [...startPhotos.map(photo => ({ ...photo, name: photo.name + 'r' })), newBattery], rescue.imgOtherr)
