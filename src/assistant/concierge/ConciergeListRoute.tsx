/*
 * Lists the concierge widgets of a brand or of the platform, with a link to each one's editor and
 * a way to copy its snippet. The route takes the scope from the address and hands the list to
 * `ConciergeHome` as a child. The list's query therefore starts only after a brand has been
 * picked, where one is needed, and access has been granted. The same scope then builds both the
 * request and the links, so they can't point at different owners.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { RowLink } from "@/kit/table/RowLink";
import { conciergeWidgetPath, conciergeWidgetsQuery } from "../concierge-widgets";
import type { ConciergeScope, ConciergeWidget } from "../concierge-widgets";
import { ConciergeHome } from "./ConciergeHome";
import { useConciergePlace } from "./useConciergePlace";

export function ConciergeListRoute() {
  const { t } = useTranslation("concierge");
  const { scope, isStaff } = useConciergePlace();
  // Left empty for others, so one translated sentence serves both kinds of viewer.
  const staffSuffix = isStaff ? t("pickBrandForWidgetsStaffSuffix") : "";
  return (
    <ConciergeHome active="widgets" pickBrand={t("pickBrandForWidgets", { staffSuffix })}>
      <WidgetList scope={scope} />
    </ConciergeHome>
  );
}

/**
 * This is the widget's own scope, which can also be "event"; the screen's `ConciergeScope` knows
 * only brand and platform. Whatever isn't "brand" or "event" gets the platform's badge.
 */
function ScopeBadge({ scope }: { scope: string }) {
  const { t } = useTranslation("concierge");
  if (scope === "brand") return <Badge variant="success" text={t("widgetScopeBrand")} />;
  if (scope === "event") return <Badge variant="tertiary" text={t("widgetScopeEvent")} />;
  return <Badge variant="silver" text={t("widgetScopePlatform")} />;
}

function WidgetList({ scope }: { scope: ConciergeScope }) {
  const { t } = useTranslation("concierge");
  const format = useFormat();
  const navigate = useNavigate();
  const widgets = useQuery(conciergeWidgetsQuery(scope));
  // Widget 1 of brand 10 gives "/brand/10/intelligence/concierge/widgets/1/edit"; platform widget
  // 2 gives "/intelligence/concierge/widgets/2/edit". The name, the row click and the menu share
  // it, so all three open the same page.
  const editorOf = ({ id }: ConciergeWidget) => conciergeWidgetPath(scope, `${id}/edit`);

  // The snippet comes with the listed row, so copying needs no request of its own.
  async function copySnippet({ embedSnippet }: ConciergeWidget) {
    await copyAndTell(embedSnippet, t("embedSnippetCopied"), t("couldNotCopySnippet"));
  }

  const columns: DataTableColumn<ConciergeWidget>[] = [
    {
      key: "name",
      title: t("widgetName"),
      width: "minmax(200px, 3fr)",
      sortable: true,
      isMobileSummary: true,
      // `||` rather than `??`, because a name can be an empty string, and the link would then have
      // no text to click.
      render: (widget) => (
        <RowLink to={editorOf(widget)}>{widget.name || t("widgetNumber", { id: widget.id })}</RowLink>
      ),
    },
    { key: "scope", title: t("widgetScope"), sortable: true, render: (widget) => <ScopeBadge scope={widget.scope} /> },
    {
      key: "enabled",
      title: t("widgetStatus"),
      isMobileSummary: true,
      render: ({ enabled }) => (
        <Badge variant={enabled ? "success" : "silver"} text={enabled ? t("widgetEnabled") : t("widgetDisabled")} />
      ),
    },
    {
      key: "updatedAt",
      title: t("widgetLastUpdated"),
      sortable: true,
      render: ({ updatedAt }) => format.moment(updatedAt),
    },
  ];

  // Kept in one place because it is drawn either in the header or in the empty state.
  const create = (
    <Button as={Link} to={conciergeWidgetPath(scope, "new")} startIcon={<Icon name="plus" />}>
      {t("createWidget")}
    </Button>
  );
  // The header drops its button only when the list is known to be empty, since the empty state
  // then shows the same one. While the list loads or after it fails, `data` is undefined and the
  // button stays.
  return (
    <>
      <SectionHeader
        title={t("navWidgets")}
        subtitle={t("widgetsDescription")}
        actions={widgets.data?.length !== 0 && create}
      />
      <LoadState
        of={widgets}
        failedTitle={t("couldNotLoadWidgets")}
        empty={
          <EmptyState
            iconName="messaging"
            title={t("noWidgetsYet")}
            description={t("noWidgetsYetText")}
            actions={create}
          />
        }
      >
        {(rows) => (
          <DataTable
            aria-label={t("navWidgets")}
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            onRowClick={(widget) => void navigate(editorOf(widget))}
            rowMenu={(widget) => [
              { label: t("editWidget"), to: editorOf(widget) },
              { label: t("copySnippet"), onClick: () => void copySnippet(widget) },
            ]}
          />
        )}
      </LoadState>
    </>
  );
}
