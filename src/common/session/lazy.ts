export { getFwgcsList, getMenuList, getYwyList } from './menus'
