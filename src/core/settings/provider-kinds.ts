/**
 * Names the values that `Settings` holds as plain strings, for example in `ssoProvider` and
 * `mapProvider`. Case matters: map and environment values are lower-case, the others upper-case.
 */
export enum SsoProviderType {
  PAYTRONIX = 'PAYTRONIX',
  SESSIONM = 'SESSIONM',
  PUNCHH = 'PUNCHH',
  PING = 'PING',
  THANX = 'THANX',
  AZURE = 'AZURE',
  COGNITO = 'COGNITO',
  OLO = 'OLO',
  NONE = 'NONE',
  GORVEL = 'GORVEL',
}

export enum LoyaltyProviderType {
  NONE = 'NONE',
  SESSIONM = 'SESSIONM',
  PUNCHH = 'PUNCHH',
  PAYTRONIX = 'PAYTRONIX',
}

export enum MapProviderType {
  MAPBOX = 'mapbox',
  GOOGLE = 'google',
}

export enum GorvelEnvType {
  WEB = 'web',
  HYBRID_APP = 'hybrid-app',
  KIOSK = 'kiosk',
}
