/** Types of offers that need certain items. Those for several items contain a number, such as "uptox3" or "bundle3". */
export enum OfferType {
  FREEX = 'freex',
  X4 = 'x4',
  FREEXWY = 'freexwy',
  BOGO = 'bogo',
  BOGO2FORCHOICE = 'bogo2forChoice',
  BUNDLE = 'bundle',
  BUNDLENOCHOICE = 'bundlenochoice',
}
