import { existsSync, readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { stop } from './prepare.mjs';

const SETTINGS_FILE = 'src/app/settings/deployment.ts';
const LOCAL_FILE = 'src/app/settings/local.ts';
const PRODUCTION_FILE = 'src/app/settings/production.ts';
const BRANDS_FILE = 'src/app/settings/brands.data.ts';

/** The printer of a kiosk: the only local address that a deployed app may contain. */
const PRINTER = 'http://localhost:7000/KioskHardwareHub';

/** Prints the next step after a build. */
export function printNextSteps(target, app, isDeployment) {
  console.log(
    isDeployment
      ? `\nReady for your host: ${app}`
      : `\nThis build asks the local platform, at localhost:3000. For a host of your own: npm run build -- ${target} --deploy`,
  );
}

/** Stops the build if the settings for this target are incomplete or wrong, and says which. */
export async function checkSettings(target) {
  const { platform, company, services, phone, kiosk } = (await read(SETTINGS_FILE)).HOSTING;
  const own = { phone: { phone }, kiosk: { kiosk } }[target];
  const missing = emptyNames({ platform, company, services, ...own });
  if (missing.length)
    stop(
      `${SETTINGS_FILE} still lacks:\n\n${missing.map((name) => `  ${name}`).join('\n')}\n\n` +
        'Each line there says what it is. To do without a service, write null for the whole of it: "map: null".',
    );
  const { apiBaseUrl, apiClientId } = { ...platform, ...own?.kiosk };
  if (!/^https?:\/\/.+\/api$/.test(apiBaseUrl))
    stop(`apiBaseUrl in ${SETTINGS_FILE} is a whole address that ends in "/api", not "${apiBaseUrl}".`);
  if (!Object.hasOwn((await read(BRANDS_FILE)).BRANDS, apiClientId))
    stop(`${BRANDS_FILE} says nothing of "${apiClientId}", your platform.apiClientId: write it a line there.`);
  const logo = `src/assets/images/logo-${apiClientId}-black.svg`;
  if (!existsSync(logo)) stop(`The logo of "${apiClientId}" is missing: ${logo}`);
  const brand = Object.entries((await read(PRODUCTION_FILE)).PRODUCTION_SETTINGS);
  const named = brand.filter(([, value]) => /mapley/i.test(JSON.stringify(value))).map(([name]) => `  ${name}`);
  if (apiClientId !== 'mapleys' && named.length)
    stop(`${PRODUCTION_FILE} still names Mapley's, not "${apiClientId}", in:\n\n${named.join('\n')}`);
}

/**
 * Adapts the document, which is visible before the app is loaded, to the settings: name, logo, and whether there is a
 * map.
 */
export async function fitDocument(file, isDeployment) {
  const { vendorName } = (await read(PRODUCTION_FILE)).PRODUCTION_SETTINGS;
  const { platform, services } = await readHosting(isDeployment);
  const name = vendorName.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
  const html = readFileSync(file, 'utf8')
    .replaceAll("Mapley's", () => name)
    .replaceAll('logo-mapleys-', `logo-${platform.apiClientId}-`)
    .replace('id="outline"', (id) => (services.map ? id : `${id} class="mapless"`));
  writeFileSync(file, html);
}

/** Returns the settings that depend on where the app runs. */
export async function readHosting(isDeployment) {
  return (await read(isDeployment ? SETTINGS_FILE : LOCAL_FILE)).HOSTING;
}

/** Stops the build if the app contains addresses on the guest's own machine, except the kiosk's printer. */
export function checkAddresses(app) {
  const texts = readdirSync(app, { recursive: true }).filter((file) => /\.(js|html|css|json)$/.test(file));
  const found = texts.flatMap((file) =>
    (readFileSync(join(app, file), 'utf8').match(/https?:\/\/localhost[^'"`\s]*/g) ?? [])
      .filter((address) => address !== PRINTER)
      .map((address) => `  ${address} in ${file}`),
  );
  if (found.length) stop(`The app still asks for something on the guest's own machine:\n\n${found.join('\n')}`);
}

/**
 * Loads settings, which are TypeScript. Node needs `tsx` for that, so import it only after the packages are installed.
 */
async function read(file) {
  const { tsImport } = await import('tsx/esm/api');
  return tsImport(`../${file}`, import.meta.url);
}

/** Returns the full names of the empty settings. */
function emptyNames(values, path = '') {
  return Object.entries(values).flatMap(([name, value]) => {
    if (value === '' || value === 0) return path + name;
    return value && typeof value === 'object' && !Array.isArray(value) ? emptyNames(value, `${path}${name}.`) : [];
  });
}
