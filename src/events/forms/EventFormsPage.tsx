/*
 * Shows an event's forms in a searchable table and opens the editor or one form's answers over it.
 * A single forms query feeds the table, the editor and the answers dialog, so a refreshed list
 * reaches them all. What is open is kept in two places: the `editing` state for the editor, and
 * the id from `useOpenRecord` for the answers. New drafts come from the create button, from a
 * starter tile or from `useStarterFromQuery`, and all of them end in `setEditing`. Deleting runs
 * through `remove`, which asks, checks the form's answers again, deletes and names the forms path
 * for refreshing.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { downloadQrCode } from "@/kit/actions/download-canvas";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { searchFor } from "@/kit/values/typed-search";
import { eventFormsWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { FormSubmissionsModal } from "./answers/FormSubmissionsModal";
import {
  deleteEventForm,
  formAddress,
  formsPath,
  formsQuery,
  type CustomerForm,
  type FormStarter,
} from "./customer-form";
import { CustomFormEditor } from "./editor/CustomFormEditor";
import { FormStarters } from "./FormStarters";
import { useStarterFromQuery } from "./starters";

export function EventFormsPage() {
  // Two sets of texts are in use: `t` reads below `customerForms` in the customers texts, `tForms`
  // reads the eventForms texts. A key moved from one to the other needs its caller changed too.
  const { t } = useTranslation("customers", { keyPrefix: "customerForms" });
  const { t: tForms } = useTranslation("eventForms");
  const format = useFormat();
  const event = useOpenEvent();
  const forms = useQuery(formsQuery(event.id));
  const answers = useOpenRecord("answers");
  const [search, setSearch] = useState("");
  // Built from the typed text and then tried on title and slug joined by a space, so a form is
  // found by either of them.
  const isFound = searchFor(search);
  // Undefined means that the editor is closed. An empty object opens it for a new form, `form` for
  // an existing one and `starter` for a new one with a draft. The editor is drawn once the forms
  // query is no longer pending, and it prefers the row of the current list over the one that was
  // clicked, which may be older.
  const [editing, setEditing] = useState<{ form?: CustomerForm; starter?: FormStarter }>();
  // Looked up by id in the current list on each render. While the list is loading, or when no form
  // has this id, the result is undefined and the dialog stays shut.
  const answered = forms.data?.find(({ id }) => id === answers.id);
  const showAnswers = ({ id }: CustomerForm) => answers.open(id);
  useStarterFromQuery(event.id, (starter) => setEditing({ starter }));
  // Waits for the list, because the table's walkthrough mark is drawn only with loaded forms, and
  // stays off while the editor or the answers cover the page.
  useWalkthrough(eventFormsWalkthrough, { enabled: !!forms.data && !editing && !answered });

  const remove = useWrite({
    // The check is awaited before the delete, so a rejection there means that no delete is sent.
    // It compares whether the form has answers, not how many: going from 0 to 2 turns `[false]`
    // into `[true]`, while going from 2 to 5 leaves `[true]`. A form that is gone or whose count
    // is null gives an empty list.
    async write(form: CustomerForm) {
      // The first answers may have come since.
      await checkUnchanged(formsQuery(event.id), [form], (all) =>
        all.flatMap(({ id, submissionsCount: count }) => (id === form.id && count !== null ? [count > 0] : [])),
      );
      return deleteEventForm(form.id, event.id);
    },
    refreshes: { path: formsPath(event.id) },
    confirm: ({ title }) => ({
      title: tForms("list.deleteTitle"),
      message: tForms("list.deleteBody", { title }),
      confirmLabel: t("deleteForm"),
      tone: "danger",
    }),
    success: tForms("list.deleted"),
  });

  const columns: DataTableColumn<CustomerForm>[] = [
    { key: "title", title: t("columns.title"), width: "minmax(180px, 2fr)", sortable: true },
    {
      key: "startDate",
      title: t("columns.startDate"),
      width: "170px",
      sortable: true,
      render: (form) => format.venueTime(form.startDate),
    },
    {
      key: "endDate",
      title: t("columns.endDate"),
      width: "170px",
      sortable: true,
      render: (form) => format.venueTime(form.endDate),
    },
    {
      key: "slug",
      title: t("columns.formUrl"),
      width: "minmax(180px, 2fr)",
      render: ({ slug }) => (
        <a className="tw:link tw:truncate" href={formAddress(slug)} target="_blank" rel="noreferrer">
          {`/form/${slug}`}
        </a>
      ),
    },
    {
      key: "submissionsCount",
      title: t("submissions"),
      width: "130px",
      align: "right",
      sortable: true,
      isMobileSummary: true,
      // A null count means no figure, and the `false` that results draws nothing. Zero passes the
      // test and is still told.
      renderMobile: ({ submissionsCount: count }) => count !== null && tForms("list.answers", { count }),
      render: (form) => format.number(form.submissionsCount),
    },
  ];

  return (
    <DashboardSectionShell
      title={tForms("list.title")}
      subtitle={tForms("list.subtitle")}
      actions={
        <Button data-walkthrough="event-forms-create" startIcon={<Icon name="plus" />} onClick={() => setEditing({})}>
          {t("createForm")}
        </Button>
      }
    >
      <LoadState
        of={forms}
        empty={<EmptyState iconName="pre-registration-ico" title={t("emptyTitle")} description={t("emptyMessage")} />}
      >
        {(all) => (
          <div data-walkthrough="event-forms-answers" className="tw:flex tw:flex-col tw:gap-4">
            <FilterBar search={{ value: search, onChange: setSearch, placeholder: t("searchForms") }} />
            <DataTable
              aria-label={tForms("list.title")}
              columns={columns}
              data={all.filter(({ title, slug }) => isFound(`${title} ${slug}`))}
              getRowId={({ id }) => id}
              emptyViewProps={{ emptyDataTitle: t("noFormsMatch", { searchValue: search }) }}
              onRowClick={showAnswers}
              rowMenu={(form) => [
                { label: t("viewSubmissions"), onClick: () => showAnswers(form) },
                { label: t("editForm"), onClick: () => setEditing({ form }) },
                {
                  label: t("copyFormLink"),
                  onClick: () => void copyAndTell(formAddress(form.slug), t("formLinkCopied")),
                },
                {
                  label: t("downloadQrCode"),
                  // The code holds the same address that the copy entry above puts on the
                  // clipboard, and the slug names the file.
                  onClick: () =>
                    void downloadQrCode({
                      value: formAddress(form.slug),
                      fileName: form.slug,
                      onError: () => showToast(t("qrDownloadError"), "error"),
                    }),
                },
                { label: t("deleteForm"), variant: "danger", onClick: () => remove.start(form) },
              ]}
            />
          </div>
        )}
      </LoadState>
      <FormStarters eventId={event.id} onChoose={(starter) => setEditing({ starter })} />

      {editing && !forms.isPending && (
        <CustomFormEditor
          eventId={event.id}
          currency={event.currency?.currency}
          selectedFormData={forms.data?.find(({ id }) => id === editing.form?.id) ?? editing.form}
          initialDraft={editing.starter}
          closeModal={() => setEditing(undefined)}
        />
      )}
      {answered && <FormSubmissionsModal event={event} formRow={answered} onClose={answers.close} />}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
