import { CognitoUser } from '../../../core/models/credential.model';
import { User } from '../../../core/models/user.model';

/** The older sign-in keeps the code in the member's loyalty record. */
type OlderMember = CognitoUser & { loyalty?: { user?: { user_as_qrcode?: string } } };

/** The code by which the till knows a member; a new one may have none yet. */
export function codeOfMember(member: User | CognitoUser | null | undefined): string | null {
  return (member as User | null)?.qrCode || (member as OlderMember | null)?.loyalty?.user?.user_as_qrcode || null;
}
