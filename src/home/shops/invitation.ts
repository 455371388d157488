import { settings } from '@/app/settings'
import { ref, shallowRef } from 'vue'
import { useAction } from '@/common/records/action'
import { picture } from '@/common/pictures/pictures'
import { drawPoster } from '@/common/pictures/poster'
import { sessionUser } from '@/common/session/current'

const provider = () => sessionUser()?.userId ?? ''

/** Leads whoever scans it to the registration of a shop under the provider. */
const invitationAddress = (providerId: string) => `${settings.orderBase}vlm?toreg=true&pId=${providerId}`

/** The same way in, for a chat. */
export const invitationCard = () => ({
  title: '卖Karsto电瓶，大家一起来赚钱！就等你了！',
  path: `/pages/login/index?toreg=true&pId=${provider()}`,
  image: `${settings.recycleBase}view/images/main-imgs/fenxiang.jpg`,
})

/** The poster with which a provider invites shops; `InvitePoster` shows it. */
export function useInvitation() {
  const posterImage = shallowRef<File>()
  const showsPoster = ref(false)
  const drawing = useAction()

  const createPoster = () =>
    drawing.read({
      overlay: '加载中',
      load() {
        const code = { text: invitationAddress(provider()), side: 0.52, left: 0.24, top: 0.4 }
        // A poster that can't be drawn is not shown.
        return drawPoster(picture('vlmfxbg.png'), code).catch(() => undefined)
      },
      then(poster) {
        if (!poster) return
        posterImage.value = poster
        showsPoster.value = true
      },
    })

  return { posterImage, showsPoster, createPoster }
}
