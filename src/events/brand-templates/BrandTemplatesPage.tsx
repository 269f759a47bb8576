/*
 * Shows a brand's shared event templates in a table, with a button for sharing another. One query
 * supplies the rows, and the same data goes to useTemplateActions, which returns the row actions,
 * the dialogs and the handler of the share button. A row expands into TemplateDetail. The dialogs
 * are rendered beside the list and outside its LoadState, so sharing works from an empty list too.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { eventTemplatesWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { eventTypeLabel } from "../event-types";
import { templatesQuery, type SharedTemplate } from "./brand-templates";
import { TemplateDetail } from "./TemplateDetail";
import { useTemplateActions } from "./useTemplateActions";

export function BrandTemplatesPage() {
  const { t } = useTranslation("eventTemplates");
  const brandId = useOpenBrand().id;
  const templates = useQuery(templatesQuery(brandId));
  // The data is undefined until the query has answered, so the hook has to cope with a missing
  // list.
  const { actionsOf, dialogs, share } = useTemplateActions(brandId, templates.data);
  // Waits for a successful load, because the walkthrough's targets include the list, marked by
  // data-walkthrough below. Renaming one of those attributes means changing the walkthrough's
  // definition as well.
  useWalkthrough(eventTemplatesWalkthrough, { enabled: templates.isSuccess });

  // Built inside the component because the titles and the event type labels need its translator.
  const columns: DataTableColumn<SharedTemplate>[] = [
    {
      key: "title",
      title: t("form.title"),
      width: "minmax(180px, 3fr)",
      // The reason sits under the title, so a brand reads it without expanding the row. An empty
      // reason draws no line.
      render: ({ title, reviewReason }) => (
        <div className="tw:min-w-0 tw:whitespace-normal">
          <p className="tw:font-medium tw:text-ink">{title}</p>
          {reviewReason && (
            <p className="tw:text-sm tw:text-caution">{t("list.reviewReason", { reason: reviewReason })}</p>
          )}
        </div>
      ),
    },
    { key: "eventType", title: t("form.eventType"), render: ({ eventType }) => eventTypeLabel(eventType, t) },
    {
      key: "status",
      title: t("common:status"),
      isMobileSummary: true,
      // The badge is pointed at the status texts of the eventTemplates namespace, so a new status
      // needs a text there.
      render: ({ status }) => <StatusBadge status={status} texts="eventTemplates:status" />,
    },
  ];

  return (
    <DashboardSectionShell
      title={t("page.title")}
      subtitle={t("page.subtitle")}
      walkthroughId="event-templates-intro"
      actions={
        <Button startIcon={<Icon name="plus" />} data-walkthrough="event-templates-share" onClick={share}>
          {t("page.newTemplate")}
        </Button>
      }
    >
      <div data-walkthrough="event-templates-list">
        <LoadState
          of={templates}
          empty={<EmptyState iconName="copy" title={t("list.emptyTitle")} description={t("list.emptyBody")} />}
        >
          {(rows) => (
            <DataTable
              aria-label={t("page.title")}
              columns={columns}
              data={rows}
              getRowId={({ id }) => id}
              getRowActions={actionsOf}
              getExpandedContent={(template) => <TemplateDetail template={template} />}
            />
          )}
        </LoadState>
      </div>
      {dialogs}
    </DashboardSectionShell>
  );
}
