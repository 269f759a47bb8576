/*
 * Shows the meals section of an event as four tabs, or a notice to those who may not manage it.
 * The outer component decides on access and the inner one holds the tabs, the navigation and the
 * suggestions dialog. That dialog is opened from the meal times tab but rendered beside the tabs,
 * with its open state and its saving kept here.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useCrewMealsActions } from "@/desks/crew-meals";
import { MealPointScreen } from "@/desks/MealPointScreen";
import { MealTimesManager } from "@/desks/MealTimesManager";
import { OpenDeskButtons } from "@/desks/OpenDeskButtons";
import { TeamChargesView } from "@/desks/TeamChargesView";
import { useCrewMealsLabels } from "@/desks/useCrewMealsLabels";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { mealsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { MealsSummary } from "./MealsSummary";
import { MealTimeSuggestionsDialog } from "./MealTimeSuggestionsDialog";

/** Meals for the people at work: the desk that gives them, when the kitchen serves, and what was eaten. */
export function MealsSection() {
  const { t } = useTranslation("eventDesk");
  const { canManage } = useWorkspace();
  // The inner component is separate so that its hooks, and the reads of its tabs, don't run for
  // someone without access. Hooks couldn't be called after an early return in one component.
  if (canManage) return <Meals />;
  return (
    <DashboardSectionShell title={t("meals.title")}>
      <EmptyState iconName="security" title={t("noAccess.title")} description={t("noAccess.body")} />
    </DashboardSectionShell>
  );
}

function Meals() {
  const { t } = useTranslation("eventDesk");
  // A second translator is needed because the labels of the last two tabs come from the crew meals
  // texts, not from "eventDesk".
  const { t: mealsT } = useCrewMealsLabels();
  const { eventId, permissions } = useWorkspace();
  const { addSuggested } = useCrewMealsActions(eventId);
  const navigate = useNavigate();
  // Set back to false on cancelling or once the suggestions are saved. If saving fails, the
  // rejection is caught and the dialog stays open with its ticks, so the user can try again.
  const [isSuggesting, setSuggesting] = useState(false);
  // Leads to the links view of the desks section, with the kind of the new link in the address:
  // "meal_point" from the desk tab, "kitchen" from the meal times tab.
  const share = (kind: string) => void navigate(sectionAddress(eventId, "desks", { view: "links", new: kind }));
  return (
    <DashboardSectionShell
      title={t("meals.title")}
      subtitle={t("meals.subtitle")}
      walkthroughId={mealsWalkthrough.anchors.header}
      tabsParameter="view"
      tabsWalkthroughId="em-meals-summary"
      tabs={[
        {
          value: "desk",
          label: t("meals.views.desk"),
          content: (
            <DashboardSectionShell actions={<OpenDeskButtons onShare={() => share("meal_point")} />}>
              <div className="tw:w-full tw:max-w-[720px]">
                <MealPointScreen eventId={eventId} />
              </div>
            </DashboardSectionShell>
          ),
        },
        {
          value: "summary",
          label: t("meals.views.summary"),
          content: (
            <MealsSummary eventId={eventId} onOpenPasses={() => void navigate(sectionAddress(eventId, "passes"))} />
          ),
        },
        {
          value: "times",
          label: mealsT("views.times"),
          content: (
            <MealTimesManager
              eventId={eventId}
              canManage
              onSuggest={() => setSuggesting(true)}
              onShareKitchen={() => share("kitchen")}
            />
          ),
        },
        {
          value: "charges",
          label: mealsT("views.charges"),
          content: <TeamChargesView eventId={eventId} canManage={permissions.canViewFinance} />,
        },
      ]}
    >
      {isSuggesting && (
        <MealTimeSuggestionsDialog
          eventId={eventId}
          isSaving={addSuggested.isPending}
          onAdd={(chosen) =>
            void addSuggested(chosen).then(
              () => setSuggesting(false),
              () => {},
            )
          }
          onClose={() => setSuggesting(false)}
        />
      )}
    </DashboardSectionShell>
  );
}
