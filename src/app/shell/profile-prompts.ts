import { Observable, combineLatest, filter, map, merge } from 'rxjs';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Member, asMember, memberRecord } from '../../core/state/member';
import { Environment } from '../settings/environment';
import { CompleteProfileModes } from '../shared/complete-profile/complete-profile-modes';

/**
 * Each thing that a member must be asked for, as it comes up. The date of the terms is in milliseconds, as text; it comes late
 * or never, and all else is asked for without it.
 */
export function profilePrompts(
  selectors: AppStateSelectors,
  termsDates: Observable<string>,
): Observable<CompleteProfileModes> {
  // Today that record is of whoever was signed in before, and another member may sign in over her.
  const isKnown = () => !Environment.supportsAPIv5 && !!selectors.now().cognitoUser;
  const unconfirmed = selectors.pendingAccountConfirmation.pipe(
    filter((pending) => !!pending && !isKnown()),
    map(() => CompleteProfileModes.CODE_CONFIRMATION),
  );
  const incomplete = combineLatest([memberRecord(selectors), termsDates]).pipe(
    map(([record, termsDate]) => missingPart(asMember(record), Number.parseInt(termsDate, 10))),
    filter((mode) => mode !== undefined),
  );
  return merge(unconfirmed, incomplete);
}

function missingPart(member: Member | null, termsDate: number): CompleteProfileModes | undefined {
  if (!member) return undefined;
  const { zipCode, phone, termsAcceptDate } = member;
  if (!zipCode) return phone ? undefined : CompleteProfileModes.ZIPCODE;
  if (!phone) return CompleteProfileModes.PHONE_NUMBER;
  const hasNewTerms = Date.now() > termsDate && termsDate > Date.parse(termsAcceptDate ?? '');
  // The older sign-in doesn't always tell when the terms were accepted.
  const neverAccepted = !termsAcceptDate && Environment.supportsAPIv5;
  return hasNewTerms || neverAccepted ? CompleteProfileModes.TERMS : undefined;
}
