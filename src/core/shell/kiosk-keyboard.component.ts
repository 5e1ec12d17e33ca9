import { Component, ViewEncapsulation, computed, output, signal } from '@angular/core';
import { KIOSK_KEYBOARD_LAYOUTS, KioskKeyboardLayout } from './kiosk-keyboard.layouts';

const LABELS: Record<string, string | undefined> = {
  '{bksp}': '⌫',
  '{tab}': 'Tab',
  '{lock}': 'Caps',
  '{shift}': 'Shift',
  '{enter}': 'Enter',
  '{space}': 'Space',
};

/**
 * The kiosk's on-screen keyboard. Pressing a key keeps the focus in the field. Keys aren't buttons, because the page's
 * buttons are searched to submit a form.
 */
@Component({
  selector: 'kiosk-keyboard',
  host: {
    'aria-hidden': 'true',
    '[class.show]': 'shown()',
    '(mousedown)': '$event.preventDefault(); $event.stopPropagation()',
  },
  template: `
    @for (row of rows(); track $index) {
      <div>
        @for (key of row; track $index) {
          <span [attr.data-key]="key" (pointerdown)="keyPress.emit(key)">{{ labels[key] ?? key }}</span>
        }
      </div>
    }
  `,
  styleUrl: './kiosk-keyboard.component.css',
  encapsulation: ViewEncapsulation.None,
})
export class KioskKeyboardComponent {
  readonly layoutName = signal<KioskKeyboardLayout>('default');
  readonly shown = signal(false);
  readonly keyPress = output<string>();

  protected readonly labels = LABELS;
  protected readonly rows = computed(() => KIOSK_KEYBOARD_LAYOUTS[this.layoutName()].map((row) => row.split(' ')));
}
