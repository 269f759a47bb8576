/*
 * Lists a brand's saved messages in a paged table and lets the user create, edit and delete them.
 * One state, `edited`, decides whether the dialog is open and for which template; row clicks, the
 * row menu and the create button set it, and closing the dialog clears it. Deleting goes through
 * `remove`, which asks for confirmation first. The dialog saves a new template with POST and an
 * existing one with PATCH, and each write names the templates path as what to refresh.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, toSnakeCase } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useColumn } from "@/kernel/lists/columns";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { LONGEST_MESSAGE } from "../workflows/flow-describe";
import { MessagePreview } from "../workflows/MessagePreview";
import { MessageTemplateField } from "../workflows/MessageTemplateField";
import { SocialLayout } from "../frame/SocialLayout";
import {
  DmTemplate,
  MESSAGE_VARIABLES,
  TEMPLATE_TYPES,
  templatesPath,
  templatesQuery,
  variablesIn,
} from "./dm-template";

export function DmTemplatesPage() {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "templates" });
  const brandId = useOpenBrand().id;
  const templates = usePagedList(templatesQuery(brandId), { pageSize: 25 });
  // Undefined means that no dialog is open, "new" asks for an empty form, and a template opens the
  // form for that one.
  const [edited, setEdited] = useState<DmTemplate | "new">();
  // The row menu calls `remove.start(template)`. The question itself appears where `remove.dialog`
  // is rendered below, so that element has to stay on the page.
  const remove = useWrite({
    write: ({ id }: DmTemplate, attempt) => apiClient.delete(`${templatesPath(brandId)}/${id}`, attempt),
    refreshes: { path: templatesPath(brandId) },
    success: t("deleted"),
    failure: t("deleteFailed"),
    confirm: ({ name }) => ({
      title: t("deleteConfirm.title"),
      message: t("deleteConfirm.message", { name }),
      confirmLabel: t("deleteConfirm.confirm"),
      tone: "danger",
    }),
  });
  const column = useColumn<DmTemplate>();
  const columns: DataTableColumn<DmTemplate>[] = [
    {
      key: "name",
      title: t("columns.name"),
      width: "minmax(240px, 3fr)",
      // The message body goes along as the note of the name. Only inactive templates get a badge,
      // so an active one shows its name alone.
      render: ({ name, body, isActive }) => (
        <NotedCell notes={body}>
          <span className="tw:font-medium">{name}</span> {!isActive && <Badge size="small" text={t("inactive")} />}
        </NotedCell>
      ),
    },
    {
      key: "templateType",
      title: t("columns.type"),
      width: "minmax(140px, 1fr)",
      isMobileSummary: true,
      render: ({ templateType }) => t(`types.${templateType}`),
    },
    column.count("usageCount", t("columns.used"), { sortable: false }),
    column.day("updatedAt", t("columns.updated"), { sortable: false, isHiddenOnMobile: true }),
  ];
  // One button for two places: the layout's actions unless `templates.isEmpty`, and the empty
  // state when no filter narrows the list.
  const create = (
    <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
      {t("create")}
    </Button>
  );
  // A list without rows can mean three things, which are kept apart here. While the table is
  // loading it doesn't count as empty; with a narrowed list it says that nothing matches;
  // otherwise there are no templates yet, and the create button is offered.
  return (
    <SocialLayout section="templates" subtitle={t("subtitle")} actions={!templates.isEmpty && create}>
      {!templates.isEmpty && (
        <FilterBar {...templates.filterBar} search={{ ...templates.filterBar.search, placeholder: t("search") }} />
      )}
      <LoadState
        of={templates}
        failedTitle={t("loadFailed")}
        isEmpty={(rows) => !rows.length && !templates.table.isLoading}
        empty={
          templates.isNarrowed ? (
            <EmptyState iconName="input-search" title={t("noMatches")} />
          ) : (
            <EmptyState iconName="messaging" title={t("none")} description={t("noneBody")} actions={create} />
          )
        }
      >
        {() => (
          <DataTable
            {...templates.table}
            aria-label={t("title")}
            columns={columns}
            onRowClick={setEdited}
            rowMenu={(template) => [
              { label: t("edit"), onClick: () => setEdited(template) },
              { label: t("delete"), variant: "danger", onClick: () => remove.start(template) },
            ]}
          />
        )}
      </LoadState>
      {remove.dialog}
      {edited && (
        <DmTemplateDialog
          brandId={brandId}
          template={edited === "new" ? undefined : edited}
          onClose={() => setEdited(undefined)}
        />
      )}
    </SocialLayout>
  );
}

/**
 * The cast matters because `TemplateValues` is derived from this object: without it `templateType`
 * would widen to `string`, and the form would accept any text as a type.
 */
const NEW_TEMPLATE = { name: "", templateType: "early_bird" as DmTemplate["templateType"], body: "", isActive: true };
type TemplateValues = typeof NEW_TEMPLATE;

/**
 * Picks the four editable fields. A whole `DmTemplate` can be passed in, and its id, usage count
 * and dates stay out of the form's values and so out of what is saved.
 */
const valuesOf = ({ name, templateType, body, isActive }: TemplateValues): TemplateValues => ({
  name,
  templateType,
  body,
  isActive,
});

interface DmTemplateDialogProps {
  brandId: string;
  /**
   * Undefined when a new template is written.
   */
  template: DmTemplate | undefined;
  onClose: () => void;
}

function DmTemplateDialog({ brandId, template, onClose }: DmTemplateDialogProps) {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "templates" });
  const path = templatesPath(brandId);
  // The path of the template being edited, or undefined for a new one; this is what decides
  // between PATCH and POST below.
  const own = template && `${path}/${template.id}`;
  // Gets all the values for a new template, but only the changed ones for an existing one, hence
  // `Partial`.
  const save = useWrite({
    write(fields: Partial<TemplateValues>, attempt) {
      // `variables` is derived from the body, so the two are sent together or not at all: renaming
      // a template sends just `{ name }`, while a changed body brings its new list along. The
      // comparison with undefined, rather than a test for truth, lets an empty body count as given
      // too.
      const body = toSnakeCase({
        ...fields,
        ...(fields.body !== undefined && { variables: variablesIn(fields.body) }),
      });
      return own ? apiClient.patch(own, body, attempt) : apiClient.post(path, body, attempt);
    },
    refreshes: { path },
    success: t("saved"),
    failure: t("saveFailed"),
  });
  // `now` fetches the template again and cuts it down to the same four fields as `initialValues`,
  // so both have one shape; a new template has nothing to fetch. A message of exactly
  // `LONGEST_MESSAGE` characters passes the check and one more is refused. The preview waits until
  // the body holds more than blanks.
  return (
    <FormDialog<TemplateValues>
      title={t(template ? "editTitle" : "createTitle")}
      draftPlace={template && `saved-message/${template.id}`}
      initialValues={valuesOf(template ?? NEW_TEMPLATE)}
      now={own ? async () => valuesOf(readAnswer(DmTemplate, await apiClient.get(own))) : undefined}
      // A type that isn't known here must stay what it is.
      onSubmit={(values, { changes }) => save(template ? changes : values)}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <TextField name="name" label={t("name")} required isFirst />
          <SelectField
            name="templateType"
            label={t("type")}
            options={TEMPLATE_TYPES.map((value) => ({ value, label: t(`types.${value}`) }))}
          />
          <MessageTemplateField
            name="body"
            label={t("message")}
            required
            variables={MESSAGE_VARIABLES}
            check={(text) => text.length > LONGEST_MESSAGE && t("tooLong", { count: LONGEST_MESSAGE })}
          />
          {values.body.trim() && <MessagePreview message={values.body} eventName={null} eventId={null} />}
          <ToggleField name="isActive" label={t("active")} hint={t("activeHint")} />
        </>
      )}
    </FormDialog>
  );
}
