/*
 * Draws one maintenance screen in two wordings: with `isConfigured` it passes on the estimated
 * time from the configuration, without it a title and the text of a network error. The path for
 * the help button comes from the global `location`, read at each drawing, so a change of address
 * doesn't by itself redraw the button.
 */
import "./main.css";
import { useTranslation } from "react-i18next";
import { appConfig } from "@/kernel/config";
import { useDocumentTitle } from "@/kernel/document-title";
import { MaintenancePage } from "@/kernel/frame/MaintenancePage";
import { ToastRegion } from "@/kit/popups/ToastRegion";
import { offersHelp } from "./services/help-desk";
import { HelpButton } from "./services/HelpButton";

/** All there is during maintenance, or when a partner's configuration could not be read. */
export function ClosedDashboard({ isConfigured }: { isConfigured: boolean }) {
  const { t } = useTranslation();
  useDocumentTitle();
  return (
    <>
      {isConfigured ? (
        <MaintenancePage estimatedTime={appConfig.MAINTENANCE_UNTIL} />
      ) : (
        <MaintenancePage title={t("errorPage.title")} message={t("networkError")} />
      )}
      <ToastRegion />
      {offersHelp(location.pathname) && <HelpButton />}
    </>
  );
}
