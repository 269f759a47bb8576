/*
 * Lists the email templates of a brand or an event and offers to preview, create, edit, duplicate,
 * enable or disable them. One query fills the table, and both writes made here name the same path
 * to refresh. The dialog for a new template is opened by the page's address, whereas the edited
 * and the previewed template are held in component state. Clicking a row previews it, and its menu
 * leads to the other actions.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useWrite } from "@/kernel/form/useWrite";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { emailTemplatesPath, emailTemplatesQuery, type EmailTemplate, type Origin } from "../../email-template-service";
import { sectionPathOf } from "../origin";
import { copyOf, createEmailTemplate, updateEmailTemplate } from "./template-writes";
import { TemplatePreview } from "./TemplatePreview";

/**
 * Imported dynamically, so the dialog and the editor it brings along stay out of this page's own
 * bundle.
 */
const TemplateDialog = whenWanted(async () => (await import("./TemplateDialog")).TemplateDialog);

export function EmailTemplates({ origin }: { origin: Origin }) {
  const { t } = useTranslation("marketing");
  const templates = useQuery(emailTemplatesQuery(origin));
  // A "new" parameter opens the empty dialog, so an address ending in ?new leads straight to it.
  // Closing clears the query and replaces the history entry, so that going back doesn't open the
  // dialog again.
  const [query, setQuery] = useSearchParams();
  // Holds the row as it was when chosen, not its id, so a later refetch of the list doesn't change
  // what the open dialog was given.
  const [previewed, setPreviewed] = useState<EmailTemplate>();
  const [edited, setEdited] = useState<EmailTemplate>();
  const refreshes = { path: emailTemplatesPath(origin) };

  const duplicate = useWrite({
    // The HTML is fetched before anything is created, so a failed fetch leaves no half-made copy.
    // An uploaded template's copy gets that HTML as its body, and it is enabled or disabled like
    // its source.
    write: async (template: EmailTemplate, attempt) =>
      createEmailTemplate(
        origin,
        await copyOf(template, t("emailTemplates.copyName", { name: template.name })),
        attempt,
      ),
    refreshes,
    success: t("emailTemplates.duplicatedSuccess"),
    failure: t("emailTemplates.duplicateFailed"),
  });
  const toggle = useWrite({
    // The new state is worked out from the row that was passed in: an enabled one sends 0, a
    // disabled one 1. Repeating the write with the same row sends the same value again and doesn't
    // flip it back.
    write: ({ id, enabled }: EmailTemplate) => updateEmailTemplate(origin, id, { enabled: enabled ? 0 : 1 }),
    refreshes,
    // Only disabling has a question to ask; for a disabled template there is none.
    confirm: ({ name, enabled }) =>
      enabled
        ? {
            title: t("emailTemplates.disableTitle"),
            message: t("emailTemplates.disableMessage", { name }),
            confirmLabel: t("common:disable"),
          }
        : undefined,
    // Here enabled is the state before the write, hence the seemingly reversed messages.
    success: (_, { enabled }) => (enabled ? t("emailTemplates.nowDisabled") : t("emailTemplates.nowEnabled")),
  });

  // Serves both the badge and the copied table, which would otherwise have only the raw value to
  // go by.
  const statusOf = ({ enabled }: EmailTemplate) => (enabled ? t("common:enabled") : t("common:disabled"));
  // A type without a translation shows its raw name.
  const kindOf = ({ type }: EmailTemplate) => t(`emailTemplates.types.${type}`, { defaultValue: type });
  const columns: DataTableColumn<EmailTemplate>[] = [
    {
      key: "enabled",
      title: t("common:status"),
      width: "112px",
      // False counts as 0 and true as 1, so disabled templates come first in ascending order.
      sortFn: (a, b) => Number(a.enabled) - Number(b.enabled),
      render: (row) => <Badge text={statusOf(row)} variant={row.enabled ? "success" : "silver"} />,
      copyValueNormalizer: statusOf,
      isMobileSummary: true,
    },
    { key: "name", title: t("common:name"), width: "minmax(160px, 2fr)", isPrimaryTextColor: true },
    {
      key: "description",
      title: t("common:description"),
      width: "minmax(160px, 2fr)",
      // An empty description gets the dash too, which ?? would not give it.
      render: (row) => row.description || "—",
    },
    { key: "subject", title: t("emailTemplates.subject"), width: "minmax(160px, 2fr)" },
    { key: "type", title: t("emailTemplates.templateType"), render: kindOf, copyValueNormalizer: kindOf },
  ];

  // The table's primaryColumnIndex of 1 points at the name by position, so it has to move along
  // when columns are reordered or put before it. Sorting is switched on for all columns at once
  // where they are handed over.
  return (
    <DashboardSectionShell
      title={t("emailTemplates.title")}
      // An event's menu leads here only by way of its messages.
      back={
        origin.type === "events"
          ? { to: `${sectionPathOf(origin)}/messaging/classic`, label: t("emailTemplates.back") }
          : undefined
      }
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setQuery("new")}>
          {t("emailTemplates.create")}
        </Button>
      }
    >
      <LoadState
        of={templates}
        empty={
          <EmptyState
            iconName="email-templates"
            title={t("emailTemplates.none")}
            description={t("emailTemplates.noneHelp")}
          />
        }
      >
        {(data) => (
          <DataTable
            aria-label={t("emailTemplates.title")}
            columns={columns.map((column) => ({ ...column, sortable: true }))}
            data={data}
            getRowId={({ id }) => id}
            primaryColumnIndex={1}
            isSearchable
            enableCopyTable
            onRowClick={setPreviewed}
            rowMenu={(row) => [
              { label: t("common:preview"), onClick: () => setPreviewed(row) },
              { label: t("common:edit"), onClick: () => setEdited(row) },
              { label: t("common:duplicate"), onClick: () => duplicate.start(row) },
              { label: row.enabled ? t("common:disable") : t("common:enable"), onClick: () => toggle.start(row) },
            ]}
          />
        )}
      </LoadState>
      {query.has("new") && <TemplateDialog origin={origin} onClose={() => setQuery({}, { replace: true })} />}
      {edited && <TemplateDialog origin={origin} template={edited} onClose={() => setEdited(undefined)} />}
      {previewed && (
        <BaseModal isOpen size="lg" title={previewed.subject || previewed.name} onClose={() => setPreviewed(undefined)}>
          <TemplatePreview template={previewed} />
        </BaseModal>
      )}
      {toggle.dialog}
    </DashboardSectionShell>
  );
}
