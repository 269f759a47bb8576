import { getI18n } from "react-i18next";
import { toWebAddress } from "@/kit/values/web-address";
import { ShownFailure } from "./api/failures";
import { isDesktop } from "./desktop";

export class PopupsBlocked extends ShownFailure {}

/**
 * Opens in a new tab the address that the server is only now asked for, and answers it. To be called within the press:
 * browsers block a tab that opens later.
 */
export async function openTab(askForAddress: () => Promise<unknown>, windowFeatures?: string): Promise<string> {
  // The desktop application opens the address in the system's browser, and has no window to show for it.
  const tab = isDesktop() ? undefined : window.open("", "_blank", windowFeatures);
  if (tab === null) throw new PopupsBlocked(getI18n().t("common:failures.popupsBlocked"));
  try {
    const address = toWebAddress(await askForAddress());
    // Without a message, for the caller's text to show.
    if (!address) throw new Error();
    if (tab) {
      // Scripts there could otherwise turn the dashboard's own tab into another page.
      tab.opener = null;
      tab.location.replace(address);
    } else window.open(address, "_blank", "noopener");
    return address;
  } catch (failure) {
    tab?.close();
    throw failure;
  }
}
