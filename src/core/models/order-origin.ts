/** How a basket came about. */
export enum OrderOrigin {
  NEW = 'new',
  REORDER = 'reorder',
  FAVORITE = 'favorite',
  TRANSFER = 'transfer',
}
