/*
 * Lists an event's sales tracking links and lets the user create, inspect, regenerate and delete
 * them. One query feeds the list, and the three writes name its key as what they refresh, so the
 * rows come from the server again and aren't patched by hand. Creating goes through a form dialog,
 * while regenerating and deleting start from a row's menu and ask for confirmation first.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { Clipboard } from "@/kit/actions/Clipboard";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { LoadState } from "@/kit/status/LoadState";
import {
  createTicketTrackingData,
  deleteTicketTrackingData,
  regenerateTrackingToken,
} from "@/tickets/sales-tracking-service";
import { labelled } from "@/kit/values/labelled";
import { AddButton } from "../cards/AddButton";
import { SettingsCard } from "../cards/SettingsCard";
import { addressOf, toLinkInput, trackingLinksQuery, type LinkDraft, type TrackingLink } from "./sales-tracking";
import { NewLinkDialog, SelectionDialog } from "./sales-tracking-dialogs";

export function SalesTrackingCard({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "trackingLinks" });
  // Kept as an object because it is needed three times: to load the list, to name the key that
  // writes refresh, and to compare a link with its present state before regenerating.
  const query = trackingLinksQuery(eventId);
  const links = useQuery(query);
  const [isCreating, setCreating] = useState(false);
  // Holds the link whose selection is on display; undefined means that the dialog is closed.
  const [shown, setShown] = useState<TrackingLink>();

  // Shared by all three writes, so they refresh the same list and report success in the same way.
  const outcome = {
    refreshes: { queryKey: query.queryKey },
    // The text comes from the server's answer and may be undefined, as both the data and its
    // message are optional.
    success: ({ data }: { data?: { message?: string } }) => data?.message,
  };
  const create = useWrite({
    ...outcome,
    write: (draft: LinkDraft, attempt) => createTicketTrackingData(eventId, toLinkInput(draft), attempt),
  });
  // Confirmation and the check for changes do different jobs: the first asks the user, the second
  // guards against a list that has gone stale in the meantime.
  const regenerate = useWrite({
    ...outcome,
    async write(link: TrackingLink) {
      // Reduces the list to this link's token, or to nothing if the link is gone. If the row shows
      // token "a" and the present list has "b", then ["a"] is compared with ["b"]; for a deleted
      // link it is ["a"] with []. It must be awaited before the next call, so that a failed check
      // leaves the token as it is.
      await checkUnchanged(query, [link], (now) => now.flatMap(({ id, token }) => (id === link.id ? [token] : [])));
      return regenerateTrackingToken(eventId, link.id);
    },
    confirm: { title: t("regenerateTitle"), message: t("regenerateMessage"), confirmLabel: t("regenerateLink") },
  });
  // Goes by the link's id alone and makes no comparison first, so a token that has changed since
  // the list was loaded doesn't matter here.
  const remove = useWrite({
    ...outcome,
    write: (link: TrackingLink) => deleteTicketTrackingData(eventId, link.id),
    confirm: { title: t("deleteTitle"), message: t("deleteWarning"), confirmLabel: t("deleteTitle"), tone: "danger" },
  });

  return (
    <SettingsCard title={t("salesTitle")} subtitle={t("salesHint")} icon="link">
      <LoadState of={links} empty={null}>
        {(rows) => (
          <RecordList isFramed aria-label={t("salesTitle")}>
            {rows.map((link) => (
              <RecordRow
                key={link.id}
                title={link.name}
                notes={addressOf(link)}
                rowMenu={[
                  { label: t("showSelection"), onClick: () => setShown(link) },
                  { label: t("regenerateLink"), onClick: () => regenerate.start(link) },
                  { label: t("deleteTitle"), variant: "danger", onClick: () => remove.start(link) },
                ]}
              >
                <Clipboard text={addressOf(link)} ariaLabel={labelled(t("copyLink"), link.name)} />
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
      <AddButton onClick={() => setCreating(true)}>{t("generateSalesTrackingLink")}</AddButton>
      {isCreating && <NewLinkDialog eventId={eventId} onCreate={create} onClose={() => setCreating(false)} />}
      {shown && <SelectionDialog eventId={eventId} link={shown} onClose={() => setShown(undefined)} />}
      {regenerate.dialog}
      {remove.dialog}
    </SettingsCard>
  );
}
