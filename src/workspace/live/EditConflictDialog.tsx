/*
 * Renders nothing until a conflict is handed in, then asks whether to leave the other person's
 * version or put one's own change on top of it. Whether `reapply` is null decides both the wording
 * and whether the second choice exists at all.
 */
import { useTranslation } from "react-i18next";
import { ConflictChoice } from "@/kernel/form/ConflictChoice";
import { useFormat } from "@/kernel/format/useFormat";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { sentences } from "@/kit/values/sentences";
import type { EditConflict } from "./edit-conflict";

/** Offers one's own change again after somebody else's, which is shown by then. */
export function EditConflictDialog({ conflict, onClose }: { conflict: EditConflict | null; onClose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "editConflict" });
  const { inSentence } = useFormat();
  if (!conflict) return null;
  const { entityLabel, reapply } = conflict;
  // Closing comes first: `act` may open another conflict at once, and an `onClose` that ran after
  // it would hit that new one.
  function choose(act: () => void) {
    onClose();
    act();
  }
  return (
    <BaseModal isOpen size="sm" title={t("title", { entity: entityLabel })} onClose={onClose}>
      <ConflictChoice
        conflict={{ loadTheirs: onClose, keepMine: reapply ? () => choose(reapply) : undefined }}
        texts={{
          message: sentences(t("message", { entity: inSentence(entityLabel) }), t(reapply ? "choice" : "reopen")),
          loadTheirs: t(reapply ? "keepTheirs" : "close"),
          keepMine: t("reapply"),
        }}
      />
    </BaseModal>
  );
}
