/*
 * Shows the automations already set up and, below them, the recipes for new ones. One paged query
 * brings both, the automations as its table and the recipes in its meta, and the page joins them
 * by key. A click on a row or recipe fills the state that opens the editor, and closing the editor
 * clears it. An event from the paths, if there is one, goes into the query, the texts and the
 * editor alike.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { list, parse } from "@/kernel/api/record";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { Pagination } from "@/kit/table/Pagination";
import { labelled } from "@/kit/values/labelled";
import { useMessagingPaths } from "../hub/design-editor-slot";
import { AutomationRecipe, type MessagingAutomation } from "../hub/messaging-records";
import { MessagingHubLayout } from "../hub/MessagingHubLayout";
import { describeAutomationTiming, displayNameOf } from "./automation-rules";
import { automationsQuery, useToggleAutomation } from "./automation-service";
import { AutomationRow } from "./AutomationRow";

/**
 * The dynamic import lets the editor and all it pulls in be split from the code of this page.
 */
const AutomationEditor = whenWanted(async () => (await import("./AutomationEditor")).AutomationEditor);

export function AutomationsPage({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "automations" });
  const { event } = useMessagingPaths(brandId);
  const automations = usePagedList(automationsQuery(brandId, event?.id));
  // Undefined means that no dialog is open. A recipe alone sets up a new automation; with an
  // automation beside it, that one is edited.
  const [edited, setEdited] = useState<{ recipe: AutomationRecipe; automation?: MessagingAutomation }>();

  // This also runs before the answer is there, when meta can still be undefined; the lines below
  // count on getting an array.
  const recipes = parse(list(AutomationRecipe), automations.meta?.recipes);
  const toggle = useToggleAutomation(brandId, recipes);
  const rows = automations.table.data.flatMap((automation) => {
    const recipe = recipes.find(({ key }) => key === automation.recipe);
    // An automation whose recipe isn't in the list is left out, as an empty array adds nothing to
    // flatMap: three automations with one unknown key make two rows.
    return recipe ? { recipe, automation } : [];
  });
  // The total decides on the pager, not the number of rows: 45 in pages of 20 give
  // Math.ceil(2.25), so 3 pages, while a total of 20 shows no pager.
  const { page, pageSize, total, onPageChange } = automations.table.serverMode;
  // Looked up anew on each render, so an open editor gets the automation as last loaded and not as
  // it was when clicked. For a new one, or when the row is no longer among those loaded, nothing
  // matches and the state itself is used.
  const latest = rows.find(({ automation }) => automation.id === edited?.automation?.id);

  return (
    <MessagingHubLayout title={t("title")} subtitle={t(event ? "eventSubtitle" : "subtitle")}>
      <LoadState of={automations} failedTitle={t("loadFailed")}>
        {() => (
          <>
            <Card title={t("yoursTitle")}>
              {rows.length ? (
                <ul className="tw:divide-y tw:divide-line">
                  {rows.map((row) => (
                    <AutomationRow
                      key={row.automation.id}
                      {...row}
                      busy={toggle.pendingInput?.id === row.automation.id}
                      onEdit={() => setEdited(row)}
                      onToggle={toggle.start}
                    />
                  ))}
                </ul>
              ) : (
                <p className="tw:text-ink-soft">{t(event ? "eventYoursEmpty" : "yoursEmpty")}</p>
              )}
              {total > pageSize && (
                <Pagination current={page} total={Math.ceil(total / pageSize)} onChange={onPageChange} />
              )}
            </Card>
            <Card title={t("addTitle")} subtitle={t(event ? "eventAddIntro" : "addIntro")}>
              <ul className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(17rem,100%),1fr))] tw:gap-3">
                {recipes.map((recipe) => (
                  <RecipeCard
                    key={recipe.key}
                    recipe={recipe}
                    setUpCount={rows.filter((row) => row.recipe === recipe).length}
                    onSetUp={() => setEdited({ recipe })}
                  />
                ))}
              </ul>
            </Card>
          </>
        )}
      </LoadState>
      {edited && (
        <AutomationEditor
          brandId={brandId}
          {...(latest ?? edited)}
          forEvent={event}
          onClose={() => setEdited(undefined)}
        />
      )}
      {toggle.dialog}
    </MessagingHubLayout>
  );
}

interface RecipeCardProps {
  recipe: AutomationRecipe;
  /**
   * Counted by comparing recipe objects, which works because each row takes its recipe from the
   * same parsed list that the cards are made of.
   */
  setUpCount: number;
  /**
   * Passes on the recipe without an automation, so it starts another one even if some exist
   * already.
   */
  onSetUp: () => void;
}

function RecipeCard({ recipe, setUpCount, onSetUp }: RecipeCardProps) {
  const { t } = useTranslation("messaging");
  const name = displayNameOf(t, recipe);
  // Zero offers to set it up and hides the count beside the button; from one on, the button offers
  // to add another.
  const action = t(setUpCount ? "automations.addAnother" : "automations.setUp");
  return (
    <li className="tw:flex tw:flex-col tw:gap-1 tw:rounded-control tw:border tw:border-line tw:p-4">
      <p className="tw:flex tw:items-center tw:gap-1.5 tw:text-sm tw:text-ink-soft">
        <Icon name="clock-2" size={14} />
        {describeAutomationTiming(t, recipe.anchor, recipe)}
      </p>
      <p className="tw:font-semibold">{name}</p>
      <p className="tw:grow tw:text-ink-soft">
        {t(`recipes.${recipe.key}.description`, { defaultValue: recipe.description })}
      </p>
      <div className="tw:mt-2 tw:flex tw:items-center tw:justify-between tw:gap-2 tw:text-sm tw:text-ink-soft">
        <Button variant="tertiary" size="sm" aria-label={labelled(action, name)} onClick={onSetUp}>
          {action}
        </Button>
        {setUpCount > 0 && t("automations.setUpCount", { count: setUpCount })}
      </div>
    </li>
  );
}
