/*
 * Keeps named sets of list settings on the server and lets the user choose, overwrite, rename or
 * remove them. The settings themselves belong to the caller: they come in as a prop, and a choice
 * goes back through onChoose, so the sole state here is what the name dialog is open for. The
 * saved views come from one query, and the three writes refresh the path it reads. Stored filters
 * and current settings go through the same sorting before they are compared or sent.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { field, id, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { isSame } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { TextField } from "@/kit/form/TextField";
import { Select } from "@/kit/select/Select";

/** What the address says of the list: filters, search, grouping and layout, without those that are as usual. */
export type ViewSettings = Record<string, string>;

/**
 * Two settings with the same pairs come out in the same key order, however they were put together:
 * status then due becomes due then status. Keys of an object are unique, so the comparison needs
 * no case for equal ones.
 */
const sorted = (settings: ViewSettings): ViewSettings =>
  Object.fromEntries(Object.entries(settings).toSorted(([one], [other]) => (one < other ? -1 : 1)));

const TaskSavedView = record({
  id,
  name: text,
  filters: field((value): ViewSettings => {
    // A value that cannot be read as text becomes empty here and is dropped in the next step, so a
    // stored due of "week" beside an empty assignee leaves just the due. That matches settings
    // that leave out whatever is as usual.
    const given = Object.entries(readRecord(value)).map(([name, each]) => [name, readText(each) ?? ""]);
    return sorted(Object.fromEntries(given.filter(([, each]) => each)));
  }),
});
type TaskSavedView = Infer<typeof TaskSavedView>;

interface SavedViewsProps {
  settings: ViewSettings;
  /** The saved view that was chosen last; the settings may have changed since. */
  chosenId: string;
  /**
   * An empty id means that no saved view is chosen. The filters are still to be applied: none
   * after clearing the select, the current ones after removing a view.
   */
  onChoose: (view: { id: string; filters: ViewSettings }) => void;
}

/** The user's own ways to look at the event's tasks. */
export function SavedViews({ settings, chosenId, onChoose }: SavedViewsProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.saved" });
  const path = `event/${useOpenEvent().id}/task-views`;
  const views = useQuery(listQuery({ path, of: TaskSavedView }));
  // Undefined keeps the dialog closed, "new" opens it to save the current settings, and a view
  // opens it to rename that view.
  const [named, setNamed] = useState<"new" | TaskSavedView>();
  const current = sorted(settings);
  const chosen = views.data?.find((view) => view.id === chosenId);
  // Without a chosen view nothing counts as changed, which also covers the time before the views
  // have loaded.
  const isChanged = !!chosen && !isSame(chosen.filters, current);

  const save = useWrite({
    // One form serves both cases. A rename sends the name alone, so settings changed meanwhile do
    // not slip into the stored view.
    write: ({ name }: { name: string }, attempt) =>
      named === "new"
        ? apiClient.post<{ data: { id: number } }>(path, { name: name.trim(), filters: current }, attempt)
        : apiClient.patch(`${path}/${named?.id}`, { name: name.trim() }),
    refreshes: { path },
    success: t(named === "new" ? "toasts.saved" : "toasts.updated"),
    // A new view becomes the chosen one at once, under the id from the answer, read as text like
    // the ids it is compared with. If no id can be read, the choice stays as it was; so it does
    // after a rename.
    onSuccess(answer) {
      const made = readText(readRecord(readRecord(readRecord(answer).data).data).id);
      if (named === "new" && made) onChoose({ id: made, filters: current });
    },
  });
  const update = useWrite({
    // The counterpart of a rename: the filters are replaced and the name is left alone.
    write: (view: TaskSavedView) => apiClient.patch(`${path}/${view.id}`, { filters: current }),
    refreshes: { path },
    success: t("toasts.updated"),
  });
  const remove = useWrite({
    write: (view: TaskSavedView) => apiClient.delete(`${path}/${view.id}`),
    refreshes: { path },
    success: t("toasts.removed"),
    confirm: ({ name }) => ({
      title: t("removeTitle"),
      message: t("removeMessage", { name }),
      confirmLabel: t("remove"),
      tone: "danger",
    }),
    // The current filters are handed back, so the list keeps its look and just loses its link to
    // the removed view.
    onSuccess: () => onChoose({ id: "", filters: current }),
  });

  const options = (views.data ?? []).map((view) => ({ value: view.id, label: view.name }));
  if (views.isError)
    return (
      <Button variant="ghost" onClick={() => void views.refetch()}>
        {t("notLoaded")}
      </Button>
    );
  return (
    <>
      {options.length > 0 && (
        <Select
          isClearable
          className="tw:w-52 tw:max-md:w-0 tw:max-md:grow"
          ariaLabel={t("select")}
          placeholder={t("select")}
          options={options}
          value={options.find(({ value }) => value === chosenId) ?? null}
          onChange={(option) =>
            onChoose(views.data?.find((view) => view.id === option?.value) ?? { id: "", filters: {} })
          }
        />
      )}
      {chosen ? (
        <RowMenu
          name={t("options", { name: chosen.name })}
          actions={[
            isChanged && { label: t("update"), onClick: () => update.start(chosen) },
            { label: t("rename"), onClick: () => setNamed(chosen) },
            { label: t("remove"), variant: "danger", onClick: () => remove.start(chosen) },
          ]}
        />
      ) : (
        Object.keys(current).length > 0 && (
          <Button variant="ghost" onClick={() => setNamed("new")}>
            {t("save")}
          </Button>
        )
      )}
      {named && (
        <FormDialog
          size="sm"
          title={t(named === "new" ? "saveTitle" : "renameTitle")}
          initialValues={{ name: named === "new" ? "" : named.name }}
          onSubmit={save}
          onClose={() => setNamed(undefined)}
        >
          <TextField name="name" label={t("name")} required isFirst />
        </FormDialog>
      )}
      {remove.dialog}
    </>
  );
}
