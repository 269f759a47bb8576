/*
 * Shows a trader's directory listing with its history, and lets those who may manage it edit,
 * publish, hide or send it back with a question. The content comes from the row's draft, and the
 * actions are bound to that row and report back through `onChange`. Editing and asking open a form
 * dialog each, while publishing starts directly from the footer. A row without a draft has to be
 * saved once before it can be published.
 */
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { TextAreaField, ToggleField } from "@/kit/form/fields";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { useTraderLabels } from "../useTraderLabels";
import { useDirectoryActions, type DirectoryRow } from "./directory";
import { ListingBadge } from "./ListingBadge";
import { TraderListingFields } from "../TraderListingFields";

interface ListingDrawerProps {
  eventId: string;
  row: DirectoryRow;
  canManage: boolean;
  /**
   * Handed on to the directory actions. The row is optional, so a caller has to cope with being
   * called without one.
   */
  onChange: (row?: DirectoryRow) => void;
  onClose: () => void;
}

/**
 * The kinds of event that have a text of their own. Others are shown with the "other" text, so an
 * unfamiliar kind doesn't end up as a missing translation.
 */
const HISTORY = ["edited", "submitted", "published", "changes_asked", "hidden", "shown"];

/** What the public directory says of one trader, and whether it may. */
export function ListingDrawer({ eventId, row, canManage, onChange, onClose }: ListingDrawerProps) {
  const { t, kindLabel, instant } = useTraderLabels();
  const { save, publish, hide, askChanges } = useDirectoryActions(eventId, row, onChange);
  // One value for both dialogs, so that they can't be open together. Undefined means neither is.
  const [dialog, setDialog] = useState<"edit" | "ask">();
  const { draft, businessName, inDirectory, hasChanges, note, publishedAt } = row;
  // `||` also catches an empty name in the draft, so the drawer keeps a title.
  const name = draft?.name || businessName;
  // Starting values for a trader without a draft: the business name and kind are carried over, and
  // the rest is blank.
  const newListing = { name: businessName, description: "", kind: row.kind, tags: [], website: "", instagram: "" };
  const closeDialog = () => setDialog(undefined);

  // Publishing is offered when there is a draft that the public doesn't see yet: either the
  // listing isn't in the directory, or it is and has changes. A listing that is live and unchanged
  // gets no button. The history is turned round with `toReversed`, which copies, because the array
  // belongs to the row and mustn't be reordered in place. `hide.dialog` has to stay in the output,
  // as hiding brings its own dialog along.
  return (
    <Drawer
      open
      isBodyTabStop
      title={name}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        canManage &&
        !!draft &&
        (!inDirectory || hasChanges) && (
          <Button data-confirms isLoading={publish.isPending} onClick={() => publish.start()}>
            {t("directory.actions.publish")}
          </Button>
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <ListingBadge row={row} />
        {inDirectory && publishedAt && (
          <span className="tw:text-sm tw:text-ink-soft">
            {t("directory.drawer.publishedAt", { when: instant(publishedAt) })}
          </span>
        )}
      </div>
      {canManage && (
        <div className="tw:-mt-3 tw:flex tw:flex-wrap tw:gap-2">
          <Button size="sm" variant="tertiary" onClick={() => setDialog("edit")}>
            {t("directory.actions.edit")}
          </Button>
          {draft && (
            <Button size="sm" variant="tertiary" onClick={() => setDialog("ask")}>
              {t("directory.actions.askChanges")}
            </Button>
          )}
          {inDirectory && (
            <Button size="sm" variant="tertiary" isLoading={hide.isPending} onClick={() => hide.start()}>
              {t("directory.actions.hide")}
            </Button>
          )}
        </div>
      )}
      {hasChanges && <Callout>{t("directory.drawer.changeWaiting")}</Callout>}
      {note && <Callout>{t("directory.drawer.askedFor", { note })}</Callout>}
      {draft ? (
        <DefinitionList>
          <DefinitionItem label={t("directory.fields.description")}>{draft.description || undefined}</DefinitionItem>
          <DefinitionItem label={t("directory.fields.kind")}>{kindLabel(draft.kind || row.kind)}</DefinitionItem>
          <DefinitionItem label={t("directory.fields.tags")}>{draft.tags.join(comma()) || undefined}</DefinitionItem>
          <DefinitionItem label={t("directory.fields.website")}>{draft.website || undefined}</DefinitionItem>
          <DefinitionItem label={t("directory.fields.instagram")}>{draft.instagram || undefined}</DefinitionItem>
        </DefinitionList>
      ) : (
        <p>{t("directory.drawer.publishAfterSave")}</p>
      )}
      <p className="tw:text-sm tw:text-ink-soft">{t("directory.fields.noContact")}</p>
      <Part title={t("directory.drawer.history")}>
        {row.history.length ? (
          <Timeline>
            {row.history.toReversed().map(({ kind, actor, at }) => (
              <TimelineItem
                key={`${kind} ${at}`}
                title={t(`directory.history.${HISTORY.includes(kind) ? kind : "other"}`, {
                  who: t([`actors.${actor}`, "actors.system"]),
                })}
                timestamp={instant(at)}
              />
            ))}
          </Timeline>
        ) : (
          <p>{t("directory.drawer.noHistory")}</p>
        )}
      </Part>
      {dialog === "edit" && (
        <FormDialog
          title={t("directory.actions.edit")}
          submitLabel={t("directory.actions.save")}
          initialValues={{ ...(draft ?? newListing), id: row.salesVendorId, version: row.version }}
          onSubmit={async ({ id: _, version, ...values }, { changes }) => {
            // With a draft, just the changed fields are sent: if the description alone was edited,
            // the listing holds nothing else. Without one there is nothing to compare with, so the
            // whole form goes out, prefilled name and kind included. The id is taken out
            // beforehand, and the version travels beside the listing.
            const listing = draft ? changes : values;
            // An existing draft that wasn't touched gives an empty object and causes no request. A
            // new listing has its keys from the start, so it is saved even if the prefilled values
            // were left as they are.
            if (Object.keys(listing).length) await save({ listing, version });
          }}
          onClose={closeDialog}
        >
          <TraderListingFields />
        </FormDialog>
      )}
      {dialog === "ask" && (
        <FormDialog
          title={t("directory.ask.title", { name })}
          submitLabel={t("directory.ask.send")}
          draftName={false}
          initialValues={{ note: "", notify: true }}
          onSubmit={({ note: question, notify }) => askChanges({ note: question.trim(), notify })}
          onClose={closeDialog}
        >
          <TextAreaField name="note" label={t("directory.ask.note")} required maxLength={1000} />
          <ToggleField name="notify" label={t("directory.ask.notify")} />
        </FormDialog>
      )}
      {hide.dialog}
    </Drawer>
  );
}
