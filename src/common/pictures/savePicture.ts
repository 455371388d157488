import { showDialog, showToast } from '@/app/ui'
import { files } from '@/platform/files'
import { isAllowed, requestPermission } from '@/platform/permissions'
import { savePhoto } from '@/platform/photos'
import { useAction } from '../records/action'

/** "保存图片": asks, downloads what is an address, saves, and tells how it went. */
export function useSavePicture() {
  const action = useAction()

  async function save(picture: string | Blob, name: string) {
    if (!isAllowed(await requestPermission('album'))) return
    if (!(await showDialog({ title: '提示', text: '确定保存到相册吗' }))) return
    await action.read({
      overlay: typeof picture === 'string' ? '加载中' : undefined,
      load: async () => (typeof picture === 'string' ? files.load(picture) : picture),
      then: content =>
        savePhoto(content, name).then(
          () => showToast('保存成功'),
          () => showToast('保存失败'),
        ),
    })
  }

  return { save, saving: action.running }
}
