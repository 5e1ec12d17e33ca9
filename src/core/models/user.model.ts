import { CoreEnvironment } from '../settings/core-environment';
import { LoyaltyProviderType, SsoProviderType } from '../settings/provider-kinds';
import { AuthToken } from './auth-token.model';
import { ModelData, withModels } from './base.model';
import { GorvelProfile } from './gorvel-profile.model';
import type { PunchhUser } from './punchh.model';
import type { SessionMUser } from './sessionm.model';

type Sections = Record<string, Record<string, unknown> | undefined>;

/** Where responses contain the member's data. */
interface UserAnswer {
  profile?: Sections;
  profiles?: Sections;
  providertoken?: string;
}

/** The signed-in member, with field names of both the ordering API and the platform. */
export class User extends GorvelProfile {
  /** The ordering API's own token; `null` if it accepts the platform's token. */
  authtoken: string | null = null;
  emailaddress: string | null = null;
  firstname: string | null = null;
  lastname: string | null = null;
  contactdetails: string | null = null;
  deliveryaddresses: unknown[] | null = null;
  dashboardseen = false;
  access_token: string | null = null;
  refresh_token: string | null = null;
  created_at: number | string | null = null;
  expires_in = 0;
  /** Only in members of the older sign-in. */
  expires_at?: number;
  /** Fields that the platform adds to the ordering API's record. */
  gorvel: Record<string, unknown> | null = null;
  /** The member's id in the ordering API, or else on the platform. */
  userguid?: string;
  userId?: string;
  /** Profiles of the identity and loyalty providers, added by the app. */
  idpProfile?: unknown;
  loyaltyProfile?: PunchhUser | SessionMUser | null;

  constructor(data: ModelData<User & UserAnswer>) {
    super();
    const record = withModels<Partial<User> & UserAnswer>(data, { authToken: AuthToken });
    const { providertoken } = record;
    if (CoreEnvironment.ssoProvider === SsoProviderType.COGNITO && providertoken) record.access_token = providertoken;
    if (CoreEnvironment.supportsAPIv5) this.readPlatformAnswer(record);
    else this.initialize(record);
  }

  /** Copies only the member's data of a response. A stored user has no such section, so copy it completely. */
  private readPlatformAnswer(record: Partial<User> & UserAnswer): void {
    const { profile, profiles } = record;
    const answered = profile ?? profiles;
    const section = answered ? (answered[loyaltySection()] ?? answered['olo'] ?? answered) : record;
    this.userguid = (profiles?.['olo']?.['userId'] ?? profile?.['commerceProviderId'] ?? record.userId) as string;
    if (record.authToken) this.authToken = record.authToken;
    const { firstName, lastName, email, loyaltyId } = section as Partial<User>;
    this.firstname = firstName ?? null;
    this.lastname = lastName ?? null;
    this.emailaddress = email ?? null;
    this.loyaltyId = loyaltyId;
    this.initialize(section);
  }
}

function loyaltySection(): string {
  const provider = CoreEnvironment.loyaltyProvider;
  return provider && provider in LoyaltyProviderType ? provider.toLowerCase() : 'olo';
}
