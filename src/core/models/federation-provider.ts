/** External services with which members can sign in. */
export enum FederationProvider {
  SignInWithApple = 'SignInWithApple',
  Google = 'Google',
  Facebook = 'Facebook',
}
