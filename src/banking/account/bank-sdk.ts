// The one door to the bank's embedded components.
import type * as Sdk from "@airwallex/components-sdk";
import { apiClient } from "@/kernel/api/api-client";
import { codeChallengeFor, createCodeVerifier } from "@/kernel/api/pkce";
import { readAnswer, record, text } from "@/kernel/api/record";
import { appConfig } from "@/kernel/config";
import { loadScript } from "@/kit/browser/load-script";
import { runSerialized } from "../security/run-serialized";

type BankSdk = Pick<typeof Sdk, "init" | "createElement">;

export class BankNotConfiguredError extends Error {
  constructor() {
    super("Banking client is not configured");
  }
}

const Authorization = record({ authorizationCode: text, env: text, clientId: text });

/** Asks a path that takes a `code_challenge` for what a component is started with. */
export async function authorizeBankSdk(path: string, signal?: AbortSignal) {
  const codeVerifier = createCodeVerifier();
  const answer = await apiClient.post(path, { code_challenge: await codeChallengeFor(codeVerifier) }, { signal });
  const { authorizationCode, env, clientId } = readAnswer(Authorization, answer);
  if (!clientId) throw new BankNotConfiguredError();
  return { env: env as Sdk.Env, clientId, authCode: authorizationCode, codeVerifier };
}

async function loadSdk(): Promise<BankSdk> {
  const loaded = () => Reflect.get(window, "AirwallexComponentsSDK") as BankSdk;
  if (loaded()) return loaded();
  return appConfig.BANK_SDK_SCRIPT
    ? loadScript(appConfig.BANK_SDK_SCRIPT).then(loaded)
    : import("@airwallex/components-sdk");
}

/** Makes a component, to be given its `on` handlers, mounted, and destroyed in the end. */
export async function createBankElement<Name extends keyof Sdk.ElementOptionsTypes>(
  name: Name,
  start: Sdk.SDKOptions,
  options?: Sdk.ElementOptionsTypes[Name],
): Promise<Sdk.ElementTypes[Name]> {
  const sdk = await loadSdk();
  // The library has one session for the page, so two starts must never cross.
  return runSerialized(async (signal) => {
    await sdk.init({ enabledElements: [name], ...start });
    signal.throwIfAborted();
    return sdk.createElement(name, options);
  });
}
