/*
 * Combines the user's own passkey flag with the rollout flag, for which an effective staff view
 * can stand in.
 */
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { useStaffView } from "@/kernel/session/staff-view";
import { useAppSelector } from "@/kernel/store/store";

/** Whether the signed-in user may add passkeys. */
export function usePasskeyAccess(): { accessResolved: boolean; hasAccess: boolean; isKsStaff: boolean } {
  const user = useAppSelector((state) => state.auth.user);
  const { effectiveStaff } = useStaffView(user);
  // Until the flag is a real boolean the answer is still open, and hasAccess is false without
  // meaning a refusal.
  const accessResolved = !!user?.id && typeof user.flagEnablePasskeys === "boolean";
  const hasAccess = accessResolved && !!user.flagEnablePasskeys && (isRolloutFlagOn("passkeys") || effectiveStaff);
  return { accessResolved, hasAccess, isKsStaff: effectiveStaff };
}
