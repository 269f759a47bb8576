/*
 * Gives the widget form its two pages, one for a new widget and one for a saved widget. Both put
 * the form behind the access check and below breadcrumbs. They differ in where the active tab
 * lives: in component state for a new widget, in the address for a saved one, which is loaded
 * before the form is shown.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate, useParams } from "react-router";
import { LoadState } from "@/kit/status/LoadState";
import { conciergeWidgetQuery } from "../../concierge-widgets";
import { ConciergeAccess } from "../ConciergeAccess";
import { ConciergeBreadcrumbs } from "../ConciergeBreadcrumbs";
import { useConciergePlace } from "../useConciergePlace";
import { ConciergeWidgetForm, EDITOR_TABS, type EditorTab } from "./ConciergeWidgetForm";

export function ConciergeNewRoute() {
  const { t } = useTranslation("concierge");
  const { scope, brandId } = useConciergePlace();
  const [tab, setTab] = useState<EditorTab>("basics");
  // The key remounts the form when the brand changes, so values begun for one brand don't carry
  // over to another. The tab is held outside it and stays.
  return (
    <ConciergeAccess key={brandId} scope={scope} isWholePage>
      <ConciergeBreadcrumbs trail={[t("breadcrumbWidgets"), t("breadcrumbNewWidget")]} />
      <ConciergeWidgetForm activeTab={tab} onTabChange={setTab} />
    </ConciergeAccess>
  );
}

export function ConciergeEditRoute() {
  const { t } = useTranslation("concierge");
  const { scope } = useConciergePlace();
  const { widgetId = "" } = useParams();
  // Keyed by id, so moving from one widget to another starts a fresh form instead of reusing the
  // earlier one's state.
  return (
    <ConciergeAccess scope={scope} isWholePage>
      <ConciergeBreadcrumbs trail={[t("breadcrumbWidgets"), t("breadcrumbEditWidget")]} />
      <SavedWidget key={widgetId} widgetId={widgetId} />
    </ConciergeAccess>
  );
}

function SavedWidget({ widgetId }: { widgetId: string }) {
  const { t } = useTranslation("concierge");
  const { scope, addressOf } = useConciergePlace();
  const { tab } = useParams();
  const navigate = useNavigate();
  // A missing or unknown tab in the address falls back to the basics.
  const activeTab = EDITOR_TABS.find((known) => known === tab) ?? "basics";
  // Choosing another tab adds a history entry, so Back returns to the previous tab. Choosing the
  // active one replaces the entry: at an address without a tab, picking the basics just completes
  // the address.
  return (
    <LoadState of={useQuery(conciergeWidgetQuery(scope, widgetId))} failedTitle={t("couldNotLoadWidget")}>
      {(widget) => (
        <ConciergeWidgetForm
          widget={widget}
          activeTab={activeTab}
          onTabChange={(next) =>
            void navigate(addressOf(`widgets/${widgetId}/edit/${next}`), { replace: next === activeTab })
          }
        />
      )}
    </LoadState>
  );
}
