// The entry of a build for the stand-in, where the runtime's own program would start the main script.
import { mkdirSync } from "node:fs";
// The build puts ./runtime in its place, so whoever runs the shell holds it to the real runtime's types.
import * as runtime from "electron";
import type { Page } from "playwright-core";
import { desk, type MachineSetup, setup } from "./machine";
import { WebContents } from "./web-contents";

export { serveScreen } from "./screen";
export { desk, runtime };

export async function runShell(machine: Pick<MachineSetup, "chromium" | "userData"> & Partial<MachineSetup>) {
  Object.assign(setup, { appPath: import.meta.dirname }, machine);
  mkdirSync(setup.userData, { recursive: true });
  await import("../main");
  await runtime.app.whenReady();
}

/** Chromium's own page behind one of the shell's. */
export async function chromiumPage({ id }: Pick<runtime.WebContents, "id">): Promise<Page> {
  const contents = WebContents.all.get(id);
  if (!contents) throw new Error("The page has been closed");
  return (await contents.driver).page;
}
