import eslint from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import { dirname, relative, resolve } from 'node:path';
import tseslint from 'typescript-eslint';

const core = (rooms) => rooms.split(' ').map((room) => `src/core/${room}`);
const app = (rooms) => rooms.split(' ').map((room) => `src/app/${room}`);
const each = (rooms) => rooms.map((room) => [room]);

/**
 * The source folders in layers. A house is a separate part of the code, and lists its layers (floors) from the lowest.
 * A folder imports only from itself and from lower floors. An inner list counts as one folder, and an unlisted folder
 * as its parent.
 */
const HOUSES = [
  [
    [core('settings util i18n models')],
    core('native providers'),
    ...each(core('state api')),
    core('identity analytics'),
    ...each(core('facade shell orders product handoff maps locations menu account bag checkout')),
    ['src/core'],
    ['src/punchh'],
    ...each(app('settings api facade analytics shared shell location account loyalty order')),
    app('global oauth dev'),
    ['src/app'],
    ['src'],
  ],
  each(['ground', 'http', 'stores', 'menu', 'members', 'baskets', 'orders', ''].map((room) => `platform/${room}`)),
  [['e2e']],
];
const ROOMS = HOUSES.flatMap((floors, house) =>
  floors.flatMap((rooms, floor) =>
    rooms.flatMap((room) => [room].flat().map((folder) => ({ house, floor, room, folder: folder.replace(/\/$/, '') }))),
  ),
).sort((a, b) => b.folder.length - a.folder.length);

const slashes = (path) => path.replaceAll('\\', '/');
const roomOf = (file) => ROOMS.find(({ folder }) => file.startsWith(`${folder}/`));
const mayImport = (own, other) => own.house === other?.house && (own.room === other.room || own.floor > other.floor);

/**
 * Reports an import from the same floor or a higher one. Reads only relative paths, so the project has no path aliases.
 */
const directions = {
  create(context) {
    const own = roomOf(slashes(relative(context.cwd, context.filename)));
    const check = (node) => {
      const path = node.source?.value;
      if (!own || typeof path !== 'string' || !path.startsWith('.')) return;
      const target = slashes(relative(context.cwd, resolve(dirname(context.filename), path)));
      if (!mayImport(own, roomOf(target)))
        context.report({ node, message: `${own.folder} must not import ${target}: imports point down.` });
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
const reExports = { selector: 'ExportAllDeclaration, ExportNamedDeclaration[source]', message: barrel };
const bareTime = {
  selector: 'CallExpression[callee.name="dayjs"][arguments.length=0]',
  message: 'Ask nowAt() for the time: what is computed from it is updated each minute.',
};
const ionic = {
  name: '@ionic/angular',
  allowTypeImports: true,
  message: 'Import from @ionic/angular/ion-…, which keeps lazy pages lazy.',
};
const modals = {
  name: '@ionic/angular/modal-controller',
  allowTypeImports: true,
  message: 'Import ModalController from core/shell/modal-controller.adapter: its code comes with the first modal.',
};

const routes = {
  name: '@angular/router',
  importNames: ['RouterModule'],
  message: 'Use childRoutes for routes and RouterLink for links: the module weighs 11 kB, and the first page pays.',
};

const coreSettings = {
  regex: 'core/settings/core-environment$',
  message:
    "The brand reads Environment, and changes it with changeSettings: the core's copy may be about another host.",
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
      'no-restricted-syntax': ['error', reExports, bareTime],
      '@typescript-eslint/no-restricted-imports': ['error', { paths: [ionic, modals, routes] }],
    },
  },
  {
    files: ['**/*.mjs'],
    extends: [eslint.configs.recommended],
    // Node's global names, read from the process that runs ESLint.
    languageOptions: {
      globals: Object.fromEntries(Object.getOwnPropertyNames(globalThis).map((name) => [name, 'readonly'])),
    },
  },
  {
    files: ['src/app/**/*.ts'],
    ignores: ['src/app/settings/environment.ts'],
    rules: {
      '@typescript-eslint/no-restricted-imports': [
        'error',
        { paths: [ionic, modals, routes], patterns: [coreSettings] },
      ],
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
  {
    files: ['**/*.spec.ts', 'e2e/**'],
    rules: { 'max-lines': 'off', complexity: 'off', 'no-restricted-syntax': ['error', reExports] },
  },
  { files: ['**/*.data.ts', 'src/core/i18n/**'], rules: { 'max-lines': 'off' } },
  // In the models, each default value of a field counts as a branch.
  { files: ['src/core/models/**'], rules: { complexity: 'off' } },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
]);
