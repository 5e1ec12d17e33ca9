import eslint from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import { dirname, relative, resolve } from 'node:path';
import tseslint from 'typescript-eslint';
import { missingFeatures } from './scripts/supported-browsers.mjs';

const core = (folders) => folders.split(' ').map((folder) => `src/core/${folder}`);
const app = (folders) => folders.split(' ').map((folder) => `src/app/${folder}`);
const each = (folders) => folders.map((folder) => [folder]);

/**
 * The source folders in layers, from the lowest. `src`, `platform` and `e2e` have their own layers, and don't import
 * each other. A folder imports only from itself and from lower layers. An inner list counts as one folder, and an
 * unlisted folder as its parent.
 */
const LAYERS = {
  src: [
    [core('settings util i18n models')],
    core('native providers'),
    ...each(core('state api')),
    core('identity analytics'),
    ...each(core('facade shell restaurant-choice orders product handoff maps locations menu account bag checkout')),
    ['src/core'],
    ['src/punchh'],
    ...each(app('settings api facade analytics shared shell location account loyalty order')),
    app('global oauth dev'),
    ['src/app'],
    ['src'],
  ],
  platform: [
    ...each(['ground', 'http', 'stores', 'menu', 'members', 'baskets', 'orders'].map((folder) => `platform/${folder}`)),
    ['platform'],
  ],
  e2e: [['e2e']],
};
const FOLDERS = Object.entries(LAYERS)
  .flatMap(([root, layers]) =>
    layers.flatMap((folders, layer) =>
      folders.flatMap((folder) => [folder].flat().map((path) => ({ root, layer, folder, path }))),
    ),
  )
  .sort((a, b) => b.path.length - a.path.length);

const slashes = (path) => path.replaceAll('\\', '/');
const folderOf = (file) => FOLDERS.find(({ path }) => file.startsWith(`${path}/`));
const mayImport = (own, other) => own.root === other?.root && (own.folder === other.folder || own.layer > other.layer);

/**
 * Reports an import from another folder of the same layer, or from a higher layer. Reads only relative paths, so the
 * project has no path aliases.
 */
const imports = {
  create(context) {
    const own = folderOf(slashes(relative(context.cwd, context.filename)));
    const check = (node) => {
      const path = node.source?.value;
      if (!own || typeof path !== 'string' || !path.startsWith('.')) return;
      const target = slashes(relative(context.cwd, resolve(dirname(context.filename), path)));
      if (!mayImport(own, folderOf(target)))
        context.report({ node, message: `${own.path} must not import ${target}, which is not in a lower layer.` });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

const MISSING = new Set(await missingFeatures());
const MISSING_NAMES = new Set([...MISSING].map((path) => path.split('.').at(-1)));

/** Returns the path of a global name or of a member, as in `MISSING`, from its declaration in TypeScript's libraries. */
function pathOf({ name, parent }) {
  if (!parent.members) return name.text;
  return parent.name ? `${parent.name.text}.prototype.${name.text}` : `${parent.parent.name?.text}.${name.text}`;
}

/**
 * Reports functions, classes and properties that a browser of .browserslistrc lacks. `eslint-plugin-compat` misses most of
 * them, for example `URL.canParse`.
 */
const browsers = {
  create(context) {
    const { program, getSymbolAtLocation } = context.sourceCode.parserServices;
    return {
      Identifier(node) {
        if (!MISSING_NAMES.has(node.name) || node.parent.type === 'TSTypeReference') return;
        const declarations = getSymbolAtLocation(node)?.declarations ?? [];
        const path = declarations
          .filter((declaration) => program.isSourceFileDefaultLibrary(declaration.getSourceFile()))
          .map(pathOf)
          .find((name) => MISSING.has(name));
        if (path) context.report({ node, message: `A browser of .browserslistrc lacks ${path}.` });
      },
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
  message: "The brand reads Environment: the core's copy may be about another host.",
};

export default defineConfig([
  { ignores: ['dist/', '.angular/', 'test-results/', 'playwright-report/'] },
  {
    files: ['**/*.ts'],
    extends: [eslint.configs.recommended, tseslint.configs.recommended],
    plugins: { own: { rules: { browsers, imports } } },
    rules: {
      'own/imports': 'error',
      'max-lines': ['error', 450],
      complexity: ['error', { max: 15, variant: 'modified' }],
      'no-restricted-syntax': ['error', reExports, bareTime],
      '@typescript-eslint/no-restricted-imports': ['error', { paths: [ionic, modals, routes] }],
    },
  },
  {
    files: ['src/**/*.ts', 'e2e/**/*.ts', 'platform/**/*.ts'],
    languageOptions: { parserOptions: { projectService: true } },
    rules: {
      '@typescript-eslint/await-thenable': 'error',
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
      '@typescript-eslint/return-await': ['error', 'error-handling-correctness-only'],
    },
  },
  // Here, `forEach` with an async function would also let two changes of the basket overlap.
  {
    files: ['src/*/facade/**/*.ts'],
    rules: { '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: true }] },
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
    files: ['src/**/*.ts'],
    ignores: ['**/*.spec.ts', '**/*.bench.ts', 'src/test-*.ts'],
    rules: { 'own/browsers': 'error' },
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
