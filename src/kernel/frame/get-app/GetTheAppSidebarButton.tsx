/*
 * Adds a sidebar button for the phone app, which leads a detected phone straight to its store and
 * opens a dialog on other devices.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Icon } from "@/kit/icons/Icon";
import { canOfferMobileApp, detectPhonePlatform } from "../../device";
import { whenWanted } from "../../when-wanted";
import { SidebarButton } from "../sidebar/SidebarButton";
import { storeUrlFor } from "./app-offer";

/**
 * The dynamic import keeps the dialog's code out of this module.
 */
const GetTheAppDialog = whenWanted(async () => (await import("./GetTheAppDialog")).GetTheAppDialog);

export function GetTheAppSidebarButton({ collapsed }: { collapsed: boolean }) {
  // With suspense off, the button is simply missing until its texts are loaded, instead of
  // suspending the sidebar around it.
  const { t, ready } = useTranslation("getTheApp", { useSuspense: false });
  const [isOpen, setIsOpen] = useState(false);
  if (!ready || !canOfferMobileApp()) return null;

  function offer() {
    const platform = detectPhonePlatform();
    // The store opens in the same tab, in place of the dashboard.
    if (platform) location.assign(storeUrlFor(platform));
    else setIsOpen(true);
  }
  return (
    <>
      <SidebarButton
        icon={<Icon name="devices" size={18} />}
        label={t("getTheApp")}
        collapsed={collapsed}
        onClick={offer}
      />
      {isOpen && <GetTheAppDialog onClose={() => setIsOpen(false)} />}
    </>
  );
}
