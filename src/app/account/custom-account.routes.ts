/*
 * Maps the paths under "/account" to their pages, with titles and, for the pages that search
 * engines can find, metatags. The imports stay inside functions, so that the router loads a page's
 * code only when it is needed; a static import would load it together with these routes. Of these
 * pages, only the settings have a guard.
 */
import { Routes } from '@angular/router';
import { AuthenticatedGuard } from '../../core/shell/authenticated.guard';
import { Environment } from '../settings/environment';
import { PageData, pageData } from '../shared/page-data';

/**
 * Read once, when this module loads; a later change of `Environment` doesn't reach the
 * descriptions.
 */
const { vendorName } = Environment;

/** Returns the data of a page that search engines can find. */
function listed(title: string, description: string, robots = 'index, follow'): PageData {
  return { ...pageData(title), metatags: { description, robots } };
}

/**
 * Shared by both sign-in paths: "login" and "login/123" open the same page, the second with "123"
 * as `offerID`.
 */
const signInPage = {
  loadComponent: () => import('./custom-sign-in-page.component').then((file) => file.CustomSignInPageComponent),
  data: listed(
    'Sign In',
    `If you already have a My ${vendorName} account sign in here to order cravable faves to go from anywhere.`,
  ),
};

/**
 * An empty path matches the start of any URL, so the last route needs `full` to redirect only
 * "/account" itself.
 */
export const CustomAccountRoutes: Routes = [
  {
    path: 'settings',
    loadComponent: () => import('./custom-settings.component').then((file) => file.CustomSettingsComponent),
    canActivate: [AuthenticatedGuard],
    data: pageData('My Account '),
  },
  { path: 'login', ...signInPage },
  { path: 'login/:offerID', ...signInPage },
  {
    path: 'signup',
    loadComponent: () => import('./custom-sign-up-page.component').then((file) => file.CustomSignUpPageComponent),
    data: {
      isSignup: true,
      ...listed(
        'Create Account',
        `Create your My ${vendorName} account to order online for pickup or delivery. ` +
          "You'll want to bookmark this page for whenever cravings hit.",
      ),
    },
  },
  {
    path: 'forgot-password',
    loadComponent: () =>
      import('./custom-forgot-password-page.component').then((file) => file.CustomForgotPasswordPageComponent),
    data: listed(
      'Forgot Password',
      'Uh Oh! Forgot your password? ' +
        "Enter your email address here and we'll send a password reset link to your inbox.",
      '',
    ),
  },
  // Without this route, the URL "/account" would open an empty page.
  { path: '', pathMatch: 'full', redirectTo: '/not-found' },
];
