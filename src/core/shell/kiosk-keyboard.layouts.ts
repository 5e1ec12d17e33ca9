/** The keys of each row, separated by spaces. Names in braces are function keys. */
export const KIOSK_KEYBOARD_LAYOUTS = {
  default: [
    '` 1 2 3 4 5 6 7 8 9 0 - = {bksp}',
    '{tab} q w e r t y u i o p [ ] \\',
    "{lock} a s d f g h j k l ; ' {enter}",
    '{shift} z x c v b n m , . / {shift}',
    '.com @ {space}',
  ],
  shift: [
    '~ ! @ # $ % ^ & * ( ) _ + {bksp}',
    '{tab} Q W E R T Y U I O P { } |',
    '{lock} A S D F G H J K L : " {enter}',
    '{shift} Z X C V B N M < > ? {shift}',
    '.com @ {space}',
  ],
  numeric: ['1 2 3', '4 5 6', '7 8 9', '{shift} 0 _', '{bksp}'],
  numericShift: ['! / #', '$ % ^', '& * ', '{shift} +', '{bksp}'],
};

export type KioskKeyboardLayout = keyof typeof KIOSK_KEYBOARD_LAYOUTS;

/** The layout to which Shift and Caps change. */
export const OTHER_LAYOUT: Record<KioskKeyboardLayout, KioskKeyboardLayout> = {
  default: 'shift',
  shift: 'default',
  numeric: 'numericShift',
  numericShift: 'numeric',
};
