import { inject } from '@angular/core';
import { Question, tellGuest } from '../facade/alerts';
import { AppStateActions } from '../facade/app-state-actions.service';
import { texts } from '../i18n/texts';

/** Creates a function that tells the guest about a newer version, and returns whether they want it. */
export function updateDialog() {
  const actions = inject(AppStateActions);
  const text = texts('Alert_Action');
  return (kind: 'forced_update' | 'optional_update', look: Question): Promise<boolean> => {
    const [title, description, button] = ['title', 'description', 'buttonLabel'].map((part) => text(`${kind}.${part}`));
    return tellGuest(actions, { title, text: description, button, ...look });
  };
}
