import { useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useEventList } from "@/events/useEventList";
import { isEventPublished } from "@/kernel/events/event";
import { VERIFICATION_SECTION } from "@/kernel/roles/identity-check";
import { isIdentityPending, isIdentityVerified } from "@/kernel/roles/roles";
import type { SessionUser } from "@/kernel/session/session-user";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";

function showVerification(): void {
  const section = document.getElementById(VERIFICATION_SECTION);
  section?.scrollIntoView({ behavior: "smooth", block: "center" });
  section?.querySelector("button")?.focus({ preventScroll: true });
}

/** Leads a user who came unverified to the check, and afterwards back to the page that sent them. */
export function VerificationPointer({ verifyInfo }: Pick<SessionUser, "verifyInfo">) {
  const { t } = useTranslation("auth", { keyPrefix: "identity" });
  const navigate = useNavigate();
  // The router's count of the dashboard's own earlier pages: a redirect, as after signing in, adds none.
  const hasWayBack = history.state?.idx > 0;
  const isVerified = isIdentityVerified(verifyInfo);
  const hasPublished = useEventList().data?.some(isEventPublished);
  const outcome = useRef<HTMLDivElement>(null);
  // The check is started further down, where a phone doesn't show the way back.
  useEffect(() => {
    if (isVerified) outcome.current?.scrollIntoView({ behavior: "smooth", block: "center" });
  }, [isVerified]);

  if (isIdentityPending(verifyInfo)) return null;
  return isVerified ? (
    <div ref={outcome}>
      <Callout iconName="tick-circle">
        {t("done")}
        {hasWayBack && (
          <Button variant="tertiary" size="sm" onClick={() => void navigate(-1)}>
            {t("goBack")}
          </Button>
        )}
      </Callout>
    </div>
  ) : (
    <Callout>
      {t(hasPublished ? "unverified.text" : "needed")}
      <Button variant="tertiary" size="sm" onClick={showVerification}>
        {t("show")}
      </Button>
    </Callout>
  );
}
