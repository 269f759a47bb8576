/*
 * Chooses the texts for a refused route and hands them to `PermissionDeniedPage`, which fills in
 * those that are absent.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { fullStop, sentenceGap } from "@/kit/values/sentences";
import { VERIFICATION_PATH } from "./identity-check";
import { PermissionDeniedPage } from "./PermissionDeniedPage";

interface RefusedRouteProps {
  /** The route's white-label texts; each is a catalogue key or the text itself. */
  messages?: Record<string, string>;
  mustVerify: boolean;
}

/**
 * A required identity check outranks the route's own subheader, because the user can act on it;
 * the route's header is kept either way.
 */
export function RefusedRoute({ messages, mustVerify }: RefusedRouteProps) {
  const { t, i18n } = useTranslation();
  const lookUp = (text?: string) => (text && i18n.exists(text) ? t(text) : text);
  const verifyFirst = (
    <>
      {t("verifyProfileFirstIn")}
      {sentenceGap()}
      <Link to={VERIFICATION_PATH} className="tw:underline">
        <b>{t("documentTitles.account_settings")}</b>
      </Link>
      {fullStop()}
    </>
  );
  return (
    <PermissionDeniedPage
      header={lookUp(messages?.permissionDeniedHeader)}
      subHeader={mustVerify ? verifyFirst : lookUp(messages?.permissionDeniedSubHeader)}
    />
  );
}
