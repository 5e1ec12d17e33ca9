/** How a product page is laid out. The product's metadata "pdp-layout" names a member, in any case. */
export enum PdpLayout {
  MODAL = 'modal',
  PRODUCT_IMAGE_RIGHT = 'product_image_right',
  PRODUCT_IMAGE_LEFT = 'product_image_left',
  PRODUCT_IMAGE_TOP = 'product_image_top',
}

/** How its options are shown, by "pdp-form". All but the accordion are drawn as the default form. */
export enum PdpFormType {
  DEFAULT = 'default',
  MODAL_DEFAULT = 'modal_default',
  IMAGES_GRID = 'images_grid',
  PIZZA_BUILDER = 'pizza_builder',
  ACCORDION = 'accordion',
}
