import { useState } from "react";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { useLeadLabels } from "@/site/useLeadLabels";
import { labelled } from "@/kit/values/labelled";
import { laterDialog } from "../../later-dialog";
import type { LeadsPartProps } from "./LeadsSection";

const FollowUpEditModal = laterDialog(async () => (await import("./FollowUpEditModal")).FollowUpEditModal);
const DraftDialog = laterDialog(async () => (await import("./DraftDialog")).DraftDialog);

/** The emails to leads that wait for somebody to read and send them. */
export function FollowUps({ data, closed, actions }: LeadsPartProps) {
  const { t } = useLeadLabels();
  const { draft, editFollowUp, moveFollowUp } = actions;
  const [editedId, setEditedId] = useState<string>();
  const [isDrafting, setDrafting] = useState(false);
  const { exhibitor } = data;
  const followUps = data.followUps.filter(({ status }) => status === "draft");
  if (!exhibitor.contactable || (closed && !followUps.length)) return null;
  return (
    <Card title={t("followUps.title")} subtitle={t("followUps.intro")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {followUps.length > 0 && (
        <ul className="tw:divide-y tw:divide-line tw:border-y tw:border-line">
          {followUps.map((followUp) => (
            <li key={followUp.id} className="tw:flex tw:items-center tw:gap-2 tw:py-3">
              <div className="tw:min-w-0 tw:grow tw:wrap-anywhere">
                <p className="tw:font-medium">{followUp.name ?? t("list.noName")}</p>
                <p className="tw:line-clamp-2 tw:text-sm tw:text-ink-soft">{followUp.subject}</p>
              </div>
              {!closed && (
                <>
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
                  <RowMenu
                    name={followUp.name ?? t("list.noName")}
                    actions={[
                      { label: t("followUps.read"), onClick: () => setEditedId(followUp.id) },
                      {
                        label: t("followUps.discard"),
                        variant: "danger",
                        onClick: () => moveFollowUp.start({ followUp, move: "discard" }),
                      },
                    ]}
                  />
                </>
              )}
            </li>
          ))}
        </ul>
      )}
      {!closed && (
        <Button variant="tertiary" fitContent onClick={() => setDrafting(true)}>
          {t("followUps.draft")}
        </Button>
      )}
      <FollowUpEditModal
        isOpen={!!editedId}
        followUp={followUps.find(({ id }) => id === editedId) ?? null}
        onSave={editFollowUp}
        onClose={() => setEditedId(undefined)}
      />
      <DraftDialog isOpen={isDrafting} ratings={exhibitor.ratings} onDraft={draft} onClose={() => setDrafting(false)} />
      {moveFollowUp.dialog}
    </Card>
  );
}
