import eslint from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import { dirname, relative, resolve } from 'node:path';
import tseslint from 'typescript-eslint';

/** Which folders a folder may import from; the first line that fits holds. */
const GROUND = ['models', 'settings', 'util', 'i18n'].map((name) => `src/core/${name}`);
const MAY_IMPORT = {
  ...Object.fromEntries(GROUND.map((folder) => [folder, GROUND])),
  'src/core': ['src/core'],
  'src/punchh': ['src/core', 'src/punchh'],
  src: ['src'],
  platform: ['platform'],
  e2e: ['e2e'],
};
const slashes = (path) => path.replaceAll('\\', '/');
const inside = (file, folder) => file === folder || file.startsWith(`${folder}/`);

/** Keeps the layers apart. It reads relative paths, so the project has no path aliases. */
const directions = {
  create(context) {
    const file = slashes(relative(context.cwd, context.filename));
    const own = Object.keys(MAY_IMPORT).find((folder) => inside(file, folder));
    const check = (node) => {
      const path = node.source?.value;
      if (!own || typeof path !== 'string' || !path.startsWith('.')) return;
      const target = slashes(relative(context.cwd, resolve(dirname(context.filename), path)));
      if (!MAY_IMPORT[own].some((folder) => inside(target, folder)))
        context.report({ node, message: `${own} must not import ${target}.` });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

const barrel = 'No barrels: import the file itself.';
const ionic = {
  name: '@ionic/angular',
  allowTypeImports: true,
  message: 'Import from @ionic/angular/ion-…, which keeps lazy pages lazy.',
};
const modals = {
  name: '@ionic/angular/modal-controller',
  allowTypeImports: true,
  message: 'Import ModalController from core/native/modal-controller.adapter: its code comes with the first modal.',
};

const routes = {
  name: '@angular/router',
  importNames: ['RouterModule'],
  message: 'Use childRoutes for routes and RouterLink for links: the module weighs 11 kB, and the first page pays.',
};

export default defineConfig([
  { ignores: ['dist/', '.angular/', 'test-results/', 'playwright-report/'] },
  {
    files: ['**/*.ts'],
    extends: [eslint.configs.recommended, tseslint.configs.recommended],
    plugins: { house: { rules: { directions } } },
    rules: {
      'house/directions': 'error',
      'max-lines': ['error', 450],
      complexity: ['error', { max: 15, variant: 'modified' }],
      'no-restricted-syntax': [
        'error',
        { selector: 'ExportAllDeclaration, ExportNamedDeclaration[source]', message: barrel },
      ],
      '@typescript-eslint/no-restricted-imports': ['error', { paths: [ionic, modals, routes] }],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
  },
  {
    files: ['**/index.ts'],
    rules: { 'no-restricted-syntax': ['error', { selector: 'Program', message: barrel }] },
  },
  { files: ['**/*.spec.ts', 'e2e/**'], rules: { 'max-lines': 'off', complexity: 'off' } },
  { files: ['**/*.data.ts', 'src/core/i18n/**', 'platform/data/**'], rules: { 'max-lines': 'off' } },
  // Each default of a field counts as a branch there.
  { files: ['src/core/models/**'], rules: { complexity: 'off' } },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
]);
