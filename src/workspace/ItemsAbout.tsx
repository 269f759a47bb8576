/*
 * Shows the items needed for one record as a checklist and, below them, what was asked for but has
 * no item yet. Both come from the same filtered rows, so an asked entry leaves the lower part as
 * soon as an item of its name is among them. Ticking, renaming, adding and removing go straight to
 * the collection, while fuller edits open a form. Who can't manage the workspace sees the same
 * list without the buttons, with the ticks disabled.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { NumberField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { NotedCell } from "@/kit/table/NotedCell";
import { InlineEditText } from "./records/InlineEditText";
import { moduleItems, type ModuleItem } from "./module-items";
import type { EmModule } from "./modules";
import { isAbout, type Subject } from "./subject";
import { useCollection } from "./useCollection";
import { useWorkspace } from "./useWorkspace";

/**
 * The subject does two jobs: it picks the items that are shown and is written into those added
 * here, which is why a new item turns up in this list.
 */
interface ItemsAboutProps {
  subject: Subject;
  /** One part of the work; all of it, unless given. */
  module?: EmModule;
  /** What else was asked for, which can be put on the list. */
  asked?: readonly { quantity: number; item: string }[];
  /** Names the document in which an item was read. */
  sourceOf?: (item: ModuleItem) => string | undefined;
}

/** What is needed for one record, ticked off as it is there. */
export function ItemsAbout({ subject, module, asked = [], sourceOf }: ItemsAboutProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "items" });
  const { canManage } = useWorkspace();
  const items = useCollection(moduleItems);
  // Undefined means that the form is closed, "new" that it adds an item, and an item that it edits
  // that one.
  const [edited, setEdited] = useState<ModuleItem | "new">();
  // The collection holds more than this record's items, so they are picked out here. LoadState is
  // told that it is never empty, as its own rows can't tell: the text for "none" is due only when
  // neither shown nor missing has an entry.
  const shown = items.rows.filter(isAbout({ subject, module }));
  // What ties a new item to this place, used by the form and by "put on list" alike. Without a
  // module the key is left out altogether rather than set to undefined.
  const about = { subject, ...(module && { module }) };
  // Only names are compared, not quantities: with 2 chairs on the list, a request for 10 chairs
  // doesn't count as missing. The comparison is with the shown items, so an item of the same name
  // in another module doesn't count when a module is given.
  const missing = asked.filter(({ item }) => !shown.some(({ name }) => isSameText(name, item)));
  // The notice waits until the removal has succeeded. The empty second handler keeps a failed one
  // from becoming an unhandled rejection; nothing is said about it here.
  const remove = (item: ModuleItem) =>
    void items.remove(item).then(
      () => notifySuccess(t("removed")),
      () => {},
    );
  return (
    <Card
      title={t("title")}
      rightAction={
        canManage && (
          <Button size="sm" variant="tertiary" onClick={() => setEdited("new")}>
            {t("add")}
          </Button>
        )
      }
    >
      <LoadState of={items} isEmpty={() => false}>
        {() =>
          shown.length || missing.length ? (
            <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
              {shown.map((item) => {
                const source = sourceOf?.(item);
                const isDone = item.status === "done";
                // Count and name in one text, which labels the checkbox and is what readers
                // without the right to manage see. For the others the row words the count with an
                // empty name, so that the name beside it can be edited by itself. An emptied name
                // isn't saved.
                const name = t("line", { count: item.quantity, name: item.name });
                return (
                  <li key={item.id} className="tw:flex tw:items-start tw:gap-3 tw:py-2.5">
                    <TwCheckbox
                      data-confirms
                      aria-label={name}
                      checked={isDone}
                      disabled={!canManage}
                      onChange={() => void items.change(item, { status: isDone ? "todo" : "done" })}
                    />
                    <div className="tw:min-w-0 tw:grow">
                      <NotedCell
                        notes={[
                          item.notes,
                          item.alternative && t("orElse", { alternative: item.alternative }),
                          source && t("from", { name: source }),
                        ]}
                      >
                        {canManage ? (
                          <span className="tw:flex tw:items-baseline tw:gap-1">
                            <span className="tw:whitespace-nowrap" style={isDone ? DONE : undefined}>
                              {t("line", { count: item.quantity, name: "" })}
                            </span>
                            <InlineEditText
                              value={item.name}
                              ariaLabel={t("rename", { name: item.name })}
                              style={isDone ? DONE : undefined}
                              onSave={(text) => text && items.change(item, { name: text })}
                            />
                          </span>
                        ) : (
                          <span className="tw:wrap-anywhere" style={isDone ? DONE : undefined}>
                            {name}
                          </span>
                        )}
                      </NotedCell>
                    </div>
                    {canManage && (
                      <RowMenu
                        name={item.name}
                        actions={[
                          { label: t("edit"), onClick: () => setEdited(item) },
                          { label: t("remove"), variant: "danger", onClick: () => remove(item) },
                        ]}
                      />
                    )}
                  </li>
                );
              })}
              {missing.map(({ quantity, item }, at) => (
                <li key={`asked ${at}`} className="tw:flex tw:items-center tw:gap-3 tw:py-2">
                  <div className="tw:min-w-0 tw:grow">
                    <NotedCell notes={t("notOnList")}>{t("line", { count: quantity, name: item })}</NotedCell>
                  </div>
                  {canManage && (
                    <Button
                      size="xs"
                      variant="tertiary"
                      data-confirms
                      aria-label={t("putOnListNamed", { name: item })}
                      onClick={() => void items.add({ name: item, quantity, ...about })}
                    >
                      {t("putOnList")}
                    </Button>
                  )}
                </li>
              ))}
            </ul>
          ) : (
            <p className="tw:text-ink-soft">{t("none")}</p>
          )
        }
      </LoadState>
      {edited && (
        <FormDialog
          size="sm"
          title={t(edited === "new" ? "add" : "edit")}
          {...items.formOf(edited === "new" ? undefined : edited, { ...about, quantity: 1 })}
          onClose={() => setEdited(undefined)}
        >
          <TextField name="name" label={t("name")} required isFirst />
          <NumberField name="quantity" label={t("quantity")} min={1} required />
          <TextAreaField name="notes" label={t("notes")} />
          <TextField name="alternative" label={t("alternative")} />
        </FormDialog>
      )}
    </Card>
  );
}

/**
 * Strikes out what is ticked off. The count and the editable name are separate elements, so each
 * is given it.
 */
const DONE = { textDecoration: "line-through var(--tw-color-ink-faint)" };

/**
 * Ignores case and outer spaces only: " Chairs" matches "chairs", but "chair" doesn't.
 */
const isSameText = (one: string, other: string) => one.trim().toLowerCase() === other.trim().toLowerCase();
