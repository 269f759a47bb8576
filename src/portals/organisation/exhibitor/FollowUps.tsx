/*
 * Shows the follow-up emails that are still drafts, each of which can be read and changed, sent or
 * discarded, and lets new drafts be asked for. Sending and discarding share one action,
 * moveFollowUp, told apart by the move. The two dialogs open by state kept here: an id for the
 * draft being edited, a flag for the request for new ones. When the page is closed, the drafts can
 * be seen but not acted on.
 */
import { useOpenRow } from "@/kernel/lists/useStaying";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { useLeadLabels } from "@/site/useLeadLabels";
import { labelled } from "@/kit/values/labelled";
import { laterDialog } from "../../later-dialog";
import type { LeadsPartProps } from "./LeadsSection";

/**
 * Named exports are picked out of the loaded modules here, so renaming a dialog means changing its
 * line too.
 */
const FollowUpEditModal = laterDialog(async () => (await import("./FollowUpEditModal")).FollowUpEditModal);
const DraftDialog = laterDialog(async () => (await import("./DraftDialog")).DraftDialog);

/** The emails to leads that wait for somebody to read and send them. */
export function FollowUps({ token, data, closed, actions }: LeadsPartProps & { token: string }) {
  const { t } = useLeadLabels();
  const { draft, editFollowUp, moveFollowUp } = actions;
  // The id is kept instead of the follow-up, so the editor is given the row from the current data
  // and not a copy from when it was opened.
  const [editedId, setEditedId] = useState<string>();
  const [isDrafting, setDrafting] = useState(false);
  const { exhibitor } = data;
  // What has left the draft status drops out of the list as soon as the data says so.
  const followUps = data.followUps.filter(({ status }) => status === "draft");
  // Looks among the drafts alone; when it finds none, the modal gets null and draws nothing.
  const edited = useOpenRow(followUps, editedId);
  // Nothing is shown when nobody may be contacted, or when the page is closed and no draft is
  // left. The test is for exactly 0, as a count can also be null, which doesn't hide the card. It
  // has to stand below the hooks, which must run in the same order on each draw.
  if (exhibitor.contactable === 0 || (closed && !followUps.length)) return null;
  return (
    <Card title={t("followUps.title")} subtitle={t("followUps.intro")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {followUps.length > 0 && (
        <RecordList>
          {followUps.map((followUp) => (
            <RecordRow
              key={followUp.id}
              title={followUp.name ?? t("list.noName")}
              notes={followUp.subject}
              rowMenu={
                !closed && [
                  { label: t("followUps.read"), onClick: () => setEditedId(followUp.id) },
                  {
                    label: t("followUps.discard"),
                    variant: "danger",
                    // Starts the same action as the send button, so the dialog drawn at the end of
                    // the card serves both.
                    onClick: () => moveFollowUp.start({ followUp, move: "discard" }),
                  },
                ]
              }
            >
              {!closed && (
                <Button
                  size="sm"
                  variant="tertiary"
                  data-confirms
                  aria-label={labelled(t("followUps.send"), followUp.name ?? t("list.noName"))}
                  isLoading={moveFollowUp.pendingInput?.followUp.id === followUp.id}
                  onClick={() => moveFollowUp.start({ followUp, move: "send" })}
                >
                  {t("followUps.send")}
                </Button>
              )}
            </RecordRow>
          ))}
        </RecordList>
      )}
      {!closed && (
        <Button variant="tertiary" fitContent onClick={() => setDrafting(true)}>
          {t("followUps.draft")}
        </Button>
      )}
      <FollowUpEditModal
        isOpen={!!editedId}
        followUp={edited ?? null}
        onSave={editFollowUp}
        onClose={() => setEditedId(undefined)}
      />
      <DraftDialog
        isOpen={isDrafting}
        token={token}
        ratings={exhibitor.ratings}
        onDraft={draft}
        onClose={() => setDrafting(false)}
      />
      {moveFollowUp.dialog}
    </Card>
  );
}
