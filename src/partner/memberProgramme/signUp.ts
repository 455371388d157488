import { ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import { usePagedList } from '@/common/records/pagedList'
import { needPosition } from '@/common/forms/place'
import { ownMobile, sameSession } from '@/common/session/current'
import { rememberMember, takeMember, type MemberAccount } from './accounts'
import { signUpWorker, readMember, readStores, type Coordinates, type MemberStore } from './calls'
import { memberHome } from './entry'
import { keptInvitation, logInFirst } from './invitation'
import { emptyStore, useNewStore } from './newStore'

/** Any part of it may be missing. */
export const storeAddress = ({ province, city, area, detail_address }: MemberStore) =>
  [province, city, area, detail_address].join('')

const empty = () => ({
  storeId: '' as string | number,
  customerName: '',
  address: '',
  addressLongitude: '' as string | number,
  addressLatitude: '' as string | number,
  contactName: '',
  newStore: { ...emptyStore },
  /** The sign-up has gone through; what remains is to read the new account. */
  joined: false,
})

/** Signs somebody who works for a repair shop up as a member. */
export function useSignUp() {
  const page = usePage()
  const form = useDraft('sign-up', empty())
  const contactMobile = ownMobile()

  const picking = ref(false)
  const adding = ref(false)

  let position: Coordinates = { longitude: '', latitude: '' }
  const keyword = ref('')
  const stores = usePagedList({
    filters: keyword,
    load: (name, pageNo, limit) => readStores(position, name, pageNo, limit),
    lazy: true,
  })
  needPosition('wgs84').then(
    ({ longitude, latitude }) => {
      position = { longitude, latitude }
      void stores.restart()
    },
    // The user has been told why; stores are still found by their names.
    () => {},
  )

  function searchStores() {
    picking.value = true
    void stores.restartKeepingRows()
  }

  function chooseStore(store: MemberStore) {
    Object.assign(form, {
      storeId: store.store_id ?? '',
      customerName: store.store_name ?? '',
      address: storeAddress(store),
      addressLongitude: store.longitude ?? '',
      addressLatitude: store.latitude ?? '',
    })
    picking.value = false
  }

  const newStore = useNewStore(
    form.newStore,
    () => position,
    ({ storeId, storeName, detailAddress, longitude, latitude } = {}) => {
      adding.value = false
      if (storeId)
        return chooseStore({
          store_id: storeId,
          store_name: storeName,
          detail_address: detailAddress,
          longitude,
          latitude,
        })
      showToast('门店已创建，请搜索后选择')
      searchStores()
    },
  )

  function enterNewStore() {
    picking.value = false
    adding.value = true
  }

  const action = useAction()

  function enter(account: MemberAccount) {
    takeMember(account)
    rememberMember('JS')
    page.restartAt(memberHome)
  }

  function join() {
    if (!contactMobile) return logInFirst(page)
    if (form.joined) return action.read({ overlay: '加载中', load: () => readMember('JS'), then: enter })
    const { storeId, customerName, address, addressLongitude, addressLatitude, contactName } = form
    const isFilled = passes([
      [!storeId, '请选择门店'],
      [!contactName, '请填写姓名'],
    ])
    if (!isFilled) return
    const { wholesaleId: invitor, wId: shareId, tId: teamId } = keptInvitation()
    return action.run({
      ...signUpWorker({
        ...{ contactName, contactMobile, address, addressLongitude, addressLatitude, customerName, storeId },
        ...{ invitor, shareId, teamId },
      }),
      overlay: '提交中',
      // A member already, with the entries of an earlier try.
      changed() {
        form.joined = true
        page.later(0, join)
      },
      async then() {
        form.joined = true
        const isSameSession = sameSession()
        const account = await readMember('JS')
        if (isSameSession()) enter(account)
      },
    })
  }

  return {
    form,
    contactMobile,
    picking,
    adding,
    keyword,
    stores,
    newStore,
    submitting: action.running,
    searchStores,
    chooseStore,
    enterNewStore,
    join,
  }
}
