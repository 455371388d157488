import { useWayBack } from '@/common/navigation/wayBack'

/** Gives a picker's way back. After a reload no form lies below it: the form opens anew and finds its draft. */
export const useBackToForm = () => useWayBack('/sfa/pages/telephoneOrder/telephoneOrder')
