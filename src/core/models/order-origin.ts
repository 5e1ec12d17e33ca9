/** How an order was started. */
export enum OrderOrigin {
  NEW = 'new',
  REORDER = 'reorder',
  FAVORITE = 'favorite',
  TRANSFER = 'transfer',
}
