import { Observable, combineLatest, filter, map, merge } from 'rxjs';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { Member, asMember, memberRecord } from '../../core/state/member';
import { nowAt } from '../../core/util/date';
import { Environment } from '../settings/environment';
import { CompleteProfileModes } from '../shared/complete-profile/complete-profile-modes';

/**
 * Emits the next part of the profile that the member must complete. Asks for missing data and new terms only after
 * `termsDates` has emitted the date of the terms: milliseconds as text, empty if unknown.
 */
export function profilePrompts(
  selectors: AppStateSelectors,
  termsDates: Observable<string>,
): Observable<CompleteProfileModes> {
  // With version 5 of the API, `cognitoUser` isn't the member's record: see `memberRecord`.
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
  const hasNewTerms = nowAt().isAfter(termsDate) && termsDate > Date.parse(termsAcceptDate ?? '');
  // The older sign-in doesn't always have the date of acceptance.
  const neverAccepted = !termsAcceptDate && Environment.supportsAPIv5;
  return hasNewTerms || neverAccepted ? CompleteProfileModes.TERMS : undefined;
}
