/*
 * Turns the part picked in the set-up menu into its dialog. Five parts have dialogs of their own
 * that need nothing from the overview; goals and role are built here from the overview's data, in
 * a shared frame. Their changes are saved as they are made, so closing has nothing left to save.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { useSectionList } from "../frame/useSectionList";
import { EmailLookDialog } from "../orin/EmailLookDialog";
import { OrinSettingsDialog } from "../orin/OrinSettingsDialog";
import { useSaveSetup, useUpdateOpsweaveMe } from "../frame/overview-writes";
import { EventTypeDialog } from "../today/EventTypeDialog";
import { useWorkspace } from "../useWorkspace";
import { SetupCopyDialog } from "./copy/SetupCopyDialog";
import { GoalChoice } from "./GoalChoice";
import { RoleChoice } from "./RoleChoice";
import { SectionsDialog } from "./SectionsDialog";
import type { SetupPart } from "./SetupMenu";

interface SetupDialogProps {
  part: SetupPart;
  onClose: () => void;
}

/** One part of the workspace's set-up. What is chosen there counts at once. */
export function SetupDialog({ part, onClose }: SetupDialogProps) {
  // The hooks stand above the returns because React needs them called in the same order on each
  // render, whatever the part.
  const { overview } = useSectionList();
  const saveSetup = useSaveSetup();
  const saveProfile = useUpdateOpsweaveMe();
  const { eventId, canManage } = useWorkspace();
  if (part === "copy") return <SetupCopyDialog onClose={onClose} />;
  if (part === "emailLook") return <EmailLookDialog isOpen eventId={eventId} mayEdit={canManage} onClose={onClose} />;
  if (part === "skills") return <OrinSettingsDialog onClose={onClose} />;
  if (part === "type") return <EventTypeDialog eventId={eventId} onClose={onClose} />;
  if (part === "sections") return <SectionsDialog onClose={onClose} />;
  // The parts above open without the overview. Goals and role wait for it and show nothing until
  // then.
  if (!overview) return null;
  const { setup, navigation, me } = overview;
  if (part === "goals")
    return (
      <ChoiceDialog texts="goals" onClose={onClose}>
        <GoalChoice goalMap={navigation.goalMap} goals={setup.goals} onChange={(goals) => saveSetup.start({ goals })} />
      </ChoiceDialog>
    );
  // What is left is "role". Somebody without a profile or a chosen role gets null, which checks no
  // button.
  return (
    <ChoiceDialog texts="roles" onClose={onClose}>
      <RoleChoice role={me?.role ?? null} onChange={(role) => saveProfile.start({ role })} />
    </ChoiceDialog>
  );
}

/**
 * `texts` is the start of the translation keys: "goals" reads goals.title and goals.hint. The
 * button merely closes.
 */
function ChoiceDialog({ texts, onClose, children }: { texts: string; onClose: () => void; children: ReactNode }) {
  const { t } = useTranslation("eventOps");
  return (
    <BaseModal
      isOpen
      destroyOnClose
      title={t(`${texts}.title`)}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("common.done")}</Button>}
    >
      <p className="tw:mt-0 tw:mb-4 tw:text-ink-soft">{t(`${texts}.hint`)}</p>
      {children}
    </BaseModal>
  );
}
