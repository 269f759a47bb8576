/*
 * Serves the browser a script that is the source of installMeta, called at once.
 */
import type { Api } from "../api.ts";
import { installMeta } from "./meta-client.ts";

export const META_SCRIPT_PATH = "/_outside/meta/sdk.js";

export function addMeta({ app }: Api): void {
  app.get(META_SCRIPT_PATH, (c) => c.body(`(${installMeta})()`, 200, { "Content-Type": "text/javascript" }));
}
