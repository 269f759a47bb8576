/*
 * Lists an event's alternative views in a card, where an address can be copied, a view edited or
 * deleted, and a new one begun. The query supplies the rows, `editing` decides whether the dialog
 * is mounted and for which view, and a deletion first passes through its own confirmation.
 * Deleting refreshes what belongs to the event's id.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import type { Event } from "@/kernel/events/event";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { labelled } from "@/kit/values/labelled";
import { eventUrlPrefix } from "../form/form-config";
import type { AlternativeView } from "./alternative-view";
import { deleteAlternativeView, useAlternativeViews } from "../alternative-view-service";
import { DeletionWarning } from "./DeletionWarning";

/**
 * The dynamic import keeps the dialog's form code out of this card's own module, to be loaded
 * separately.
 */
const AlternativeViewDialog = whenWanted(async () => (await import("./AlternativeViewDialog")).AlternativeViewDialog);

export function AlternativeViewsCard({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const views = useAlternativeViews(event.id);
  // Holds three states: undefined keeps the dialog closed, `{}` opens it for a new view and `{
  // view }` opens it for that one. A bare view in the state could not tell "closed" from "new".
  const [editing, setEditing] = useState<{ view?: AlternativeView }>();
  // `||` lets empty text fall through as well as null: a description of "" with the display name
  // "Late Show" gives "Late Show", and with neither the slug stands in.
  const nameOf = (view: AlternativeView) => view.referenceDescription || view.displayName || view.slug;
  // Uses the same prefix as the dialog's URL field, so the copied address agrees with the one
  // being edited there.
  const addressOf = (view: AlternativeView) => eventUrlPrefix("EventUrlField") + view.slug;
  // Its own day and place stay as they are when the event moves.
  const notesOf = (view: AlternativeView) => [
    addressOf(view),
    view.startDate && format.venueTime(view.startDate),
    view.venue?.displayName,
  ];

  // The row's button finds its loading state by comparing `pendingInput` with its view by
  // identity, so `start` has to be given the row's own object, not a copy.
  const remove = useWrite({
    write: (view: AlternativeView) => deleteAlternativeView(event.id, view),
    confirm: (view) => ({
      title: t("alternativeView.deleteQuestion", { name: nameOf(view) }),
      message: <DeletionWarning eventId={event.id} viewId={view.viewId} />,
      confirmLabel: t("common:delete"),
      tone: "danger",
    }),
    refreshes: { eventId: event.id },
    success: t("details.successfullyDeleted"),
  });

  return (
    <CollapsibleCard title={t("alternativeView.title")} icon="eye" contentClassName="tw:flex tw:flex-col tw:gap-3">
      <p className="tw:text-ink-soft">{t("alternativeView.about")}</p>
      <LoadState of={views}>
        {(rows) => (
          <RecordList isFramed>
            {rows.map((view) => (
              <RecordRow key={view.viewId} title={nameOf(view)} notes={notesOf(view)}>
                <Clipboard
                  text={addressOf(view)}
                  iconSize={16}
                  placement="top"
                  tooltipText={t("common:copyAlternativeViewUrl")}
                  className="tw:size-7 tw:shrink-0 tw:justify-center"
                />
                <Button
                  variant="transparent"
                  size="icon-compact"
                  aria-label={labelled(t("common:edit"), nameOf(view))}
                  startIcon={<Icon name="edit" size={16} />}
                  onClick={() => setEditing({ view })}
                />
                <Button
                  variant="transparent"
                  size="icon-compact"
                  aria-label={labelled(t("common:delete"), nameOf(view))}
                  isLoading={remove.pendingInput === view}
                  startIcon={<Icon name="trash" size={16} />}
                  onClick={() => remove.start(view)}
                />
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
      <Button
        variant="tertiary"
        size="sm"
        fitContent
        startIcon={<Icon name="plus" size={16} />}
        onClick={() => setEditing({})}
      >
        {t("details.createNewAlternativeView")}
      </Button>
      {editing && <AlternativeViewDialog event={event} view={editing.view} onClose={() => setEditing(undefined)} />}
      {remove.dialog}
    </CollapsibleCard>
  );
}
