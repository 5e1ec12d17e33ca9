import { Signal, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filter, map } from 'rxjs';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';

/** What the member can spend; unknown until the program has told it. Only whole numbers count. */
export function memberPoints(): Signal<number | undefined> {
  const points = inject(AppStateSelectors).loyaltyPoints.pipe(
    map((record) => (record ? Number(record.currentPoints ?? NaN) : undefined)),
    filter((value) => value === undefined || Number.isInteger(value)),
  );
  return toSignal(points);
}
