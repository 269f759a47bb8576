/*
 * Creates a tour with the shared form and returns to the list of tours afterwards. A user who
 * still has to prove their identity also gets a notice above the form and the verification form
 * below it, and the button in the notice scrolls down to the latter.
 */
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { IDVerificationForm } from "@/account/IDVerificationForm";
import { useWrite } from "@/kernel/form/useWrite";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { VERIFICATION_SECTION } from "@/kernel/roles/identity-check";
import { isIdentityVerified, Roles } from "@/kernel/roles/roles";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { sentenceGap } from "@/kit/values/sentences";
import { createTour } from "./tour-service";
import { TourForm } from "./TourForm";

export function NewTourPage() {
  const { t } = useTranslation("events", { keyPrefix: "tours" });
  const goOn = useGoOn();
  const { user } = useFrameNavigation().viewer;
  // Any one of three things lifts the request: a verified identity, the `createTour` client role
  // or being staff. It governs the notice and the verification form; the tour form is shown either
  // way.
  const mustVerify =
    !isIdentityVerified(user.verifyInfo) && !user.clientRoles?.createTour && !Roles.is_ksr_staff(user.ksRole);
  const create = useWrite({
    write: createTour,
    onSuccess: () => goOn("/tours"),
    refreshes: { path: "tours" },
    success: t("created"),
  });
  // Replaces the messages for both the pending and the unverified state, so that each speaks of
  // creating a tour.
  const plea = t("verifyAccountToCreateTour");

  return (
    <DashboardSectionShell width="focused" title={t("addNewTour")} back={{ to: "/tours", label: t("title") }}>
      {mustVerify && (
        <Callout iconName="warning">
          <p>
            {t("verificationRequired")}
            {sentenceGap()}
            <button
              type="button"
              className="tw:link"
              onClick={() => document.getElementById(VERIFICATION_SECTION)?.scrollIntoView()}
            >
              {t("here")}
            </button>
          </p>
        </Callout>
      )}
      <TourForm onSubmit={create} />
      {mustVerify && <IDVerificationForm customMessages={{ pending: plea, unverified: plea }} />}
    </DashboardSectionShell>
  );
}
