// Importing this gives a screen test the bank's components, as the local API plays them.
import { screen } from "@testing-library/react";
import { BANK_SDK_PATH, installBankSdk } from "../../local-api/banking/sdk-client.ts";
import { messagesOf } from "../../local-api/outside/messages.ts";
import type { World } from "../../local-api/world.ts";
import { fill, press } from "./screen";

installBankSdk(new URL(BANK_SDK_PATH, location.href).href);

export const findSecurityCheck = () => screen.findByRole("dialog", { name: "Authenticate to continue" });

/** Waits for the security check and answers it with the code from the mailbox. */
export async function passSecurityCheck(world: World): Promise<void> {
  const check = await findSecurityCheck();
  await screen.findByLabelText("Security code");
  const sent = messagesOf(world).all(({ subject }) => subject.includes("security code"));
  await fill({ "Security code": sent.at(-1)?.code ?? "" }, check);
  await press(/^(Verify|Set up)$/, check);
}
