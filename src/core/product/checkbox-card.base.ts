import { Directive, input, model, output } from '@angular/core';

/** What a card tells when it is tapped: its value, and whether it is chosen now. */
export interface CardChoice {
  value: string;
  checked: boolean;
}

/** A card to choose. The screen around it owns the choice and binds `checked` to it. */
@Directive()
export abstract class CheckboxCardBase {
  readonly label = input<string | null>();
  readonly sublabel = input<string | null>();
  readonly description = input<string | null>();
  readonly disabled = input(false);
  readonly checked = model<boolean | null>(false);
  readonly value = input('checkbox');
  readonly type = input('checkbox');
  readonly name = input('checkbox');

  readonly selected = output<CardChoice>();

  toggle(): void {
    this.checked.set(!this.checked());
    this.toggleChecked();
  }

  toggleChecked(): void {
    this.selected.emit({ value: this.value(), checked: !!this.checked() });
  }
}
