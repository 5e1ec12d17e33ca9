import { CognitoUser } from '../../../core/models/credential.model';
import { User } from '../../../core/models/user.model';

/** The older sign-in has the code in the member's loyalty record. */
type OlderMember = CognitoUser & { loyalty?: { user?: { user_as_qrcode?: string } } };

/** Returns the member's code for the till; `null` if there is none yet. */
export function codeOfMember(member: User | CognitoUser | null | undefined): string | null {
  return (member as User | null)?.qrCode || (member as OlderMember | null)?.loyalty?.user?.user_as_qrcode || null;
}
