/** Outside services by which a member can sign in. */
export enum FederationProvider {
  SignInWithApple = 'SignInWithApple',
  Google = 'Google',
  Facebook = 'Facebook',
}
