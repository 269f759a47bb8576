// The dashboard's pages come from the installed application, under a scheme of its own.
import { readFile, stat } from "node:fs/promises";
import { join, normalize, sep } from "node:path";
import { pathToFileURL } from "node:url";
import { net, protocol } from "electron";
import { APP_ORIGIN, APP_SCHEME } from "./addresses";
import { configOf, dashboardPolicy, withConfig } from "../page-policy.ts";
import { trustServicesOf } from "./driven-pages";
import { stripPolicy } from "./page-policy";
import { settings } from "./settings";

const STRIP_PATH = "/__tab-strip";
const STRIP_FILE = join(import.meta.dirname, "strip.html");
export const STRIP_ADDRESS = `${APP_ORIGIN}${STRIP_PATH}`;

/** Folders in which a missing file is an error and never a page of the dashboard. */
const STATIC_FOLDERS = ["/assets/", "/resources/"];
const FILE_NAME = /\.[a-z0-9]{2,5}$/i;

/** Has to run before the runtime is ready. */
export function registerAppScheme(): void {
  protocol.registerSchemesAsPrivileged([
    {
      scheme: APP_SCHEME,
      privileges: { standard: true, secure: true, supportFetchAPI: true, corsEnabled: true, stream: true },
    },
  ]);
}

/** Serves the tab strip, and the dashboard's files when there is a folder of them. */
export function serveAppScheme(pagesRoot: string | null): void {
  protocol.handle(APP_SCHEME, async ({ url }) => {
    const path = decodePath(new URL(url).pathname);
    if (path === null) return refuse(400, "Bad Request");
    if (path === STRIP_PATH) return servePage(await readPage(STRIP_FILE), stripPolicy);
    if (pagesRoot === null) return refuse(404, "Not Found");

    const root = normalize(pagesRoot);
    const bootPage = join(root, "index.html");
    const file = join(root, path.replace(/^\/+/, "") || "index.html");
    if (file !== root && !file.startsWith(root + sep)) return refuse(403, "Forbidden");
    // Most disks ignore case, and the boot page must never leave without its policy.
    const isBootPage = file.toLowerCase() === bootPage.toLowerCase();
    if (!isBootPage && (await isFile(file))) return net.fetch(pathToFileURL(file).href);
    if (STATIC_FOLDERS.some((folder) => path.startsWith(folder)) || (FILE_NAME.test(path) && !isBootPage))
      return refuse(404, "Not Found");
    const config = { WEB_DASHBOARD: settings.webOrigin, ...settings.pageConfig };
    const page = withConfig(await readPage(bootPage), config);
    trustServicesOf(configOf(page));
    return servePage(page, (html) => dashboardPolicy(html));
  });
}

function decodePath(path: string): string | null {
  try {
    return decodeURIComponent(path);
  } catch {
    return null;
  }
}

const isFile = (path: string): Promise<boolean> =>
  stat(path).then(
    (found) => found.isFile(),
    () => false,
  );

const refuse = (status: number, reason: string): Response => new Response(reason, { status });

/** With line ends as a browser reads them, which is what the policy's digests have to fit. */
const readPage = async (file: string): Promise<string> => (await readFile(file, "utf8")).replace(/\r\n?/g, "\n");

function servePage(html: string, policyOf: (html: string) => string): Response {
  return new Response(html, {
    headers: {
      "Content-Type": "text/html; charset=utf-8",
      "Cache-Control": "no-store",
      "Content-Security-Policy": policyOf(html),
    },
  });
}
