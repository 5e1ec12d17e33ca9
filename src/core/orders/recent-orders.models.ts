/** A tab, for brands that split the member's orders. */
export interface Tab {
  id: string;
  label: string;
  selected: boolean;
}
