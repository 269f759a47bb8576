/*
 * Puts the embed widget form on two pages: one for a new widget, one for the widget named in the
 * address. The new page keeps its open tab in component state, whereas the edit page reads the tab
 * from the route and changes it by navigating. Editing shows the query's loading or failure state
 * until there is data to fill the form.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate, useParams } from "react-router";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { eventEmbedsBuilderWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useEmbedAccess } from "../../useEmbedAccess";
import { embedWidgetQuery } from "../embed-widgets";
import { useEmbedPlace } from "../useEmbedPlace";
import { EMBED_TABS, EmbedWidgetForm, type EmbedTab } from "./EmbedWidgetForm";

export function EmbedWidgetsNewRoute() {
  const [tab, setTab] = useState<EmbedTab>("setup");
  useWalkthrough(eventEmbedsBuilderWalkthrough, { enabled: useEmbedAccess().hasAccess });
  return <EmbedWidgetForm activeTab={tab} onTabChange={setTab} />;
}

export function EmbedWidgetsEditRoute() {
  const { t } = useTranslation("eventEmbeds");
  const { brandId, base } = useEmbedPlace();
  const { widgetId = "", tab } = useParams();
  const navigate = useNavigate();
  // An absent or unknown tab in the address falls back to "setup", so `activeTab` is always one of
  // the known tabs.
  const activeTab = EMBED_TABS.find((known) => known === tab) ?? "setup";
  const widget = useQuery(embedWidgetQuery(brandId, widgetId));
  // The walkthrough also waits for the widget, since the form isn't on the page before then.
  useWalkthrough(eventEmbedsBuilderWalkthrough, { enabled: useEmbedAccess().hasAccess && !!widget.data });
  // Testing the data rather than the query's status keeps the form, and what was typed in it, on
  // screen when a later refetch fails.
  if (!widget.data)
    return (
      <DashboardSectionShell title={t("builder.embed")} back={{ to: base, label: t("builder.backToList") }}>
        <LoadState of={widget} failedTitle={t("builder.couldNotLoad")}>
          {() => null}
        </LoadState>
      </DashboardSectionShell>
    );
  // The key remounts the form when the address moves to another widget, so values typed for one
  // don't carry over. Choosing the tab that is already open replaces the history entry instead of
  // adding a duplicate.
  return (
    <EmbedWidgetForm
      key={widgetId}
      widget={widget.data}
      activeTab={activeTab}
      onTabChange={(next) => void navigate(`${base}/${widgetId}/edit/${next}`, { replace: next === activeTab })}
    />
  );
}
