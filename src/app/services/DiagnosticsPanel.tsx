/*
 * Shows the version, server, user and browser in a dialog and lets a signed-in user sign out. The
 * user is read from the store, so both that row and the button follow the session.
 */
import "../main.css";
import { useTranslation } from "react-i18next";
import { appConfig } from "@/kernel/config";
import { LOGOUT } from "@/kernel/session/session-actions";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { APP_VERSION } from "./useAppVersionCheck";

/** What support asks a user to read out, and a way to sign out from any page. */
export function DiagnosticsPanel({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const user = useAppSelector((state) => state.auth.realUser);
  const dispatch = useAppDispatch();
  // Each key also names its label, as `version` does `diagnostics.version`, so a new fact needs a
  // text too. An empty server setting falls back to the page's own origin, and a missing user
  // shows as a dash.
  const facts = {
    version: APP_VERSION,
    server: appConfig.API_BASE || location.origin,
    user: user && `${user.email} (${user.id})`,
    browser: navigator.userAgent,
  };
  function signOut() {
    // The dialog is closed before the sign-out starts and doesn't wait for its result.
    onClose();
    void dispatch(LOGOUT());
  }
  return (
    <BaseModal
      isOpen
      size="sm"
      onClose={onClose}
      title={t("diagnostics.title")}
      actions={
        user && (
          <Button data-confirms variant="tertiary" onClick={signOut}>
            {t("logout")}
          </Button>
        )
      }
    >
      <dl className="tw:grid tw:gap-3">
        {Object.entries(facts).map(([name, value]) => (
          <div key={name}>
            <dt className="tw:text-xs tw:text-ink-faint">{t(`diagnostics.${name}`)}</dt>
            <dd className="tw:wrap-anywhere">{value || "–"}</dd>
          </div>
        ))}
      </dl>
    </BaseModal>
  );
}
