/*
 * Lists the quick actions that the user's roles allow and starts the one pressed. Actions with a
 * fixed path navigate straight away; the others are put in state, which mounts QuickActionFlow to
 * ask for an event or brand.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { whenWanted } from "@/kernel/when-wanted";
import type { Brand } from "@/kernel/brands/brand";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { useAppSelector } from "@/kernel/store/store";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { dashboardHomeWalkthrough } from "@/kit/walkthrough/definitions/account";
import { offeredActions, type QuickAction } from "./quick-actions";

/**
 * The dynamic import keeps the dialogs, and all that they import, out of the panel's own bundle.
 */
const QuickActionFlow = whenWanted(async () => (await import("./QuickActionFlow")).QuickActionFlow);

export function QuickActionsPanel({ events, brands }: { events: readonly EventListItem[]; brands: readonly Brand[] }) {
  const { t } = useTranslation("home", { keyPrefix: "quickActions" });
  const navigate = useNavigate();
  const user = useAppSelector((state) => state.auth.user);
  // The action in progress. Closing the flow sets it back to undefined and unmounts the flow,
  // which drops the picked item, so the next action starts from a fresh choice.
  const [chosen, setChosen] = useState<QuickAction>();
  // The order matters beyond display: when copy-promoter-link comes first, the whole panel moves
  // above the events in the narrow layout. For a promoter of one event, the actions are
  // copy-promoter-link, view-my-sales and view-my-commission, so it moves.
  const actions = offeredActions(user, events, brands);
  // Some users have no actions, such as one who is merely staff on an event, and then even the
  // heading is left out. The return must stay below the hooks, which have to run on each render.
  if (!actions.length) return null;

  return (
    <section
      aria-label={t("title")}
      data-walkthrough={dashboardHomeWalkthrough.anchors.quickActions}
      className={cn(
        "tw:@container tw:flex tw:shrink-0 tw:flex-col tw:gap-3 tw:@min-[1020px]:w-82",
        // A promoter comes for the link, which the events would push off a phone's screen.
        actions[0]?.id === "copy-promoter-link" && "tw:order-first tw:@min-[1020px]:order-none",
      )}
    >
      <SectionTitle title={t("title")} />
      <ul className="tw:grid tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-1.5 tw:@min-[560px]:grid-cols-2">
        {actions.map((action) => (
          <li key={action.id}>
            <button
              type="button"
              title={action.page || action.path ? t("opensInAnotherPage") : undefined}
              onClick={() => (action.path ? void navigate(action.path) : setChosen(action))}
              className="tw:group tw:flex tw:size-full tw:items-center tw:gap-3 tw:rounded-control tw:p-2 tw:text-left tw:-outline-offset-2 tw:transition-colors tw:hover:bg-hover"
            >
              <span className="tw:grid tw:size-9 tw:shrink-0 tw:place-items-center tw:rounded-control tw:bg-accent-soft tw:text-accent">
                <Icon name={action.icon} size={17} />
              </span>
              <span className="tw:min-w-0 tw:grow">
                <span className="tw:block tw:font-medium">{t(`actions.${action.id}.title`)}</span>
                <span className="tw:block tw:text-xs tw:text-ink-faint">{t(`actions.${action.id}.description`)}</span>
              </span>
              {(action.page || action.path) && (
                <Icon name="chevron-right" size={14} className="tw:text-ink-disabled tw:group-hover:text-ink" />
              )}
            </button>
          </li>
        ))}
      </ul>
      {chosen && <QuickActionFlow action={chosen} onClose={() => setChosen(undefined)} />}
    </section>
  );
}
