/*
 * Puts together the account settings for the user in the store. The page itself mostly decides
 * which sections appear: passkeys depend on access, the revenue key on being a super admin, and
 * the pointer to the identity check on having arrived unverified. Other sections are drawn for
 * every user.
 */
import { FingerprintPattern } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { PasskeyList } from "@/auth/PasskeyList";
import { usePasskeyAccess } from "@/auth/usePasskeyAccess";
import { getWhiteLabelConfig } from "@/kernel/frame/white-label";
import { isIdentityVerified } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { useHashScroll } from "@/kit/browser/useHashScroll";
import { AgentAccessSection } from "./AgentAccessSection";
import { DeleteAccountSection } from "../deletion/DeleteAccountSection";
import { IDVerificationForm } from "../IDVerificationForm";
import { VerificationPointer } from "../identity/VerificationPointer";
import { ApiKeySection } from "../keys/ApiKeySection";
import { ProfileForm } from "../profile/ProfileForm";
import { AccessTokensSection } from "../tokens/AccessTokensSection";
import { TwoFactorSection } from "../two-factor/TwoFactorSection";

export function AccountSettingsPage() {
  const { t } = useTranslation(["auth", "brands", "agentAccess"]);
  const user = useAppSelector((state) => state.auth.user);
  const { hasAccess: hasPasskeys } = usePasskeyAccess();
  // A config that lacks any of these parts counts as not skipping the step. The answer affects the
  // pointer and the two-factor introduction only; the verification form is drawn either way.
  const verifiesIdentity = !getWhiteLabelConfig().global?.behavior?.skipIDVerificationStep;
  // Such a user has most likely been sent here to verify, and is not to be led elsewhere.
  const [cameUnverified] = useState(verifiesIdentity && !isIdentityVerified(user?.verifyInfo));
  useHashScroll();
  // Stands below the hooks because React needs them to run in the same order on every render.
  if (!user) return null;

  // cameUnverified keeps its value from the first render. A user who becomes verified while the
  // page is open therefore still has the pointer, which can now offer the way back, and
  // TwoFactorSection goes on getting introduces as false.
  return (
    <DashboardSectionShell width="focused" title={t("accountForm.title")}>
      {cameUnverified && <VerificationPointer verifyInfo={user.verifyInfo} />}
      <ProfileForm user={user} />
      <IDVerificationForm />
      <AccessTokensSection />
      <TwoFactorSection introduces={!cameUnverified} />
      {hasPasskeys && (
        <Card
          icon={<FingerprintPattern aria-hidden size={18} />}
          title={t("passkeys.list.title")}
          aria-label={t("passkeys.list.title")}
          subtitle={t("passkeys.prompt.body")}
        >
          <PasskeyList />
        </Card>
      )}
      <AgentAccessSection />
      <ApiKeySection kind="general" />
      <ApiKeySection kind="webhook" />
      {user.isSuperAdmin && <ApiKeySection kind="revenue" />}
      <DeleteAccountSection user={user} />
    </DashboardSectionShell>
  );
}
