/*
 * Carries one quick action from the choice of an item to its end. ScopePicker reports the pick,
 * which either navigates to the action's page or is kept in state, and the kept item opens the
 * dialog found under the action's id.
 */
import { useState, type ComponentType } from "react";
import { useNavigate } from "react-router";
import { PermissionModal } from "@/kernel/frame/navigation/PermissionModal";
import { isProfileVerified, isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import {
  ImportNetworkPixelDialog,
  InviteTeamMemberDialog,
  IssueGuestTicketsDialog,
  PromoterLinkDialog,
  SendEmailDialog,
  type QuickActionDialogProps,
} from "./QuickActionDialogs";
import type { QuickAction, ScopeItem } from "./quick-actions";
import { ScopePicker } from "./ScopePicker";

/**
 * Keyed by action id. The undefined in the type makes the caller check the lookup, since actions
 * with a page of their own have no entry here.
 */
const dialogs: Record<string, ComponentType<QuickActionDialogProps> | undefined> = {
  "issue-guest-ticket": IssueGuestTicketsDialog,
  "send-message": SendEmailDialog,
  "copy-promoter-link": PromoterLinkDialog,
  "invite-team-member": InviteTeamMemberDialog,
  "import-network-pixel": ImportNetworkPixelDialog,
};

/** First the choice of an event or brand, then the action's own dialog or page. */
export function QuickActionFlow({ action, onClose }: { action: QuickAction; onClose: () => void }) {
  const navigate = useNavigate();
  const isVerified = useAppSelector(({ auth: { user } }) => isStaffUser(user) || isProfileVerified(user?.verifyInfo));
  const [item, setItem] = useState<ScopeItem>();
  const Dialog = dialogs[action.id];
  // Comes before the picker, so an unverified user learns of the requirement before choosing
  // anything. Staff pass without a verified profile.
  if (action.needsVerifiedUser && !isVerified) return <PermissionModal isOpen onClose={onClose} />;
  if (item && Dialog) return <Dialog isOpen scopeItem={item} onClose={onClose} />;
  return (
    <ScopePicker
      action={action}
      onClose={onClose}
      onPick={(picked) => (action.page ? void navigate(action.page(picked)) : setItem(picked))}
    />
  );
}
