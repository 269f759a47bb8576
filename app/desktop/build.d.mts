import type { ShellSettings } from "./settings";
import type { SignInSettings } from "./sign-in/sign-in-settings";

export interface ShellBuild {
  /** The main script then exports what stand-in/run.ts does, and has to lie where Node finds this project's packages. */
  onStandIn?: boolean;
  settings?: Partial<ShellSettings>;
  signInSettings?: Partial<SignInSettings>;
  /** Code that goes before the main script's own. */
  intro?: string;
}

export function buildShell(folder: string, options?: ShellBuild): Promise<void>;
export function localSettings(
  apiUrl: string,
  webSettings: Record<string, string>,
): Pick<ShellBuild, "settings" | "signInSettings">;
