// Bundles the shell into an application's folder: main.mjs, the two bridges, the tab strip and a package.json.
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { rolldown } from "rolldown";

const source = (path) => join(import.meta.dirname, path);

async function bundle(input, options, output) {
  const build = await rolldown({ input: source(input), logLevel: "warn", ...options });
  const { output: files } = await build.generate({ codeSplitting: false, ...output });
  await build.close();
  return files[0].code;
}

/** One page with its style and script in it, so that its policy can allow exactly these. */
async function stripPage() {
  const script = await bundle("strip/strip.ts", {}, { format: "iife", minify: true });
  return readFileSync(source("strip/strip.html"), "utf8")
    .replace("<!-- style -->", () => `<style>${readFileSync(source("strip/strip.css"), "utf8")}</style>`)
    .replace("<!-- script -->", () => `<script>${script.replaceAll("</", "<\\/")}</script>`);
}

/** A sandboxed bridge is one CommonJS file that requires nothing but the runtime. */
const bridge = (name) => bundle(`bridges/${name}.ts`, { external: ["electron"] }, { format: "cjs" });

function mainScript({ onStandIn, settings = {}, signInSettings = {}, intro }) {
  const define = { __SHELL_SETTINGS__: JSON.stringify(settings), __SIGN_IN_SETTINGS__: JSON.stringify(signInSettings) };
  const runtime = onStandIn
    ? { external: ["playwright-core"], resolve: { alias: { electron: source("stand-in/runtime.ts") } } }
    : { external: ["electron"] };
  const options = { platform: "node", transform: { define }, ...runtime };
  return bundle(onStandIn ? "stand-in/run.ts" : "main.ts", options, { format: "esm", intro });
}

export async function buildShell(folder, options = {}) {
  const { name, version } = JSON.parse(readFileSync(source("../../package.json"), "utf8"));
  const files = {
    "package.json": JSON.stringify({ name, productName: "Kestrune Varivuvi", version, main: "main.mjs" }, null, 2),
    "main.mjs": await mainScript(options),
    "tab-bridge.cjs": await bridge("tab-bridge"),
    "strip-bridge.cjs": await bridge("strip-bridge"),
    "strip.html": await stripPage(),
  };
  mkdirSync(folder, { recursive: true });
  for (const [file, content] of Object.entries(files)) writeFileSync(join(folder, file), content);
}

/**
 * The settings of a shell on the local API, which is also its web dashboard and plays the outside services.
 * `webSettings` are those that the local API gives its own pages; packaged pages need their paths as whole addresses.
 */
export function localSettings(apiUrl, webSettings) {
  const { host, origin } = new URL(apiUrl);
  const named = Object.entries(webSettings).map(([name, value]) => [name, value.replace(/^\//, `${origin}/`)]);
  return {
    settings: {
      apiHosts: [host],
      webOrigin: origin,
      pageConfig: { ...Object.fromEntries(named), API_BASE: origin, CDN_URL: origin },
    },
    signInSettings: { googleAuthorisationUrl: `${origin}/_outside/google/sign-in`, googleClientId: "local" },
  };
}
