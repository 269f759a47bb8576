/*
 * Lists a scope's prizes as cards and opens the dialogs that edit, delete, award or draw them. One
 * overview query supplies the prizes, the metrics that explain them and the event's reward ladder.
 * A card's menu sets which dialog is open and for which prize, and closing clears that state.
 * Deleting refreshes what lies under the scope's rewards path, the path the dialogs name for their
 * own writes.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RewardLevelProgress } from "@/kit/charts/RewardLevelProgress";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { prizeAnchors } from "@/kit/walkthrough/definitions/marketing";
import { ticketTypesQuery } from "@/tickets/inventory-queries";
import { rewardsPath, showStamp, type PrizeScope } from "../prize-scope";
import { metricLabel, overviewQuery, problemText, type Prize, type PrizeMetric } from "../prize-service";
import { levelAt } from "../RewardLadder";
import { canChooseWinner, describePrize, metricOf } from "./prize-rules";
import { PrizeDialog } from "./PrizeDialog";
import { DrawWinnerDialog, PickWinnerDialog } from "./WinnerDialogs";

/**
 * The edit dialog alone accepts null, which stands for a new prize. Picking and drawing need a
 * stored prize, as their requests carry its id.
 */
type Opened = { dialog: "edit"; prize: Prize | null } | { dialog: "pick" | "draw"; prize: Prize };

/**
 * Keeps at most one of the edit, pick and draw dialogs open. The confirmation for deleting is held
 * apart, by the write itself.
 */
export function PrizesPanel({ scope, packsEnabled = false }: { scope: PrizeScope; packsEnabled?: boolean }) {
  const { t } = useTranslation("prizes");
  const overview = useQuery(overviewQuery(scope));
  // Both lists are empty until the overview has loaded, so the ladder card stays away and the code
  // below needs no checks for missing data.
  const { metrics = [], ladder = [] } = overview.data ?? {};
  // Keeps the prize as it was when the menu entry was clicked. A later refetch changes the cards
  // but not the object an open dialog works with.
  const [opened, setOpened] = useState<Opened>();
  // Clearing the state unmounts the dialog, so its own state, such as a drawn result, is gone when
  // it opens again.
  const onClose = () => setOpened(undefined);
  // Started from the menu with the prize to delete. The question it asks first is rendered through
  // remove.dialog at the end of the panel, and without that element there would be nothing to
  // confirm.
  const remove = useWrite({
    write: (prize: Prize) => apiClient.delete(rewardsPath(scope, "prizes", prize.id)),
    refreshes: { path: rewardsPath(scope) },
    // The prize passed to the write comes back as the second argument, so the message can name it
    // after it has left the list.
    success: (_, { name }) => t("toast.prizeDeleted", { name }),
    failure: t("toast.prizeDeleteFailed"),
    confirm: ({ name }) => ({
      title: t("confirm.deletePrizeTitle", { name }),
      message: t("confirm.deletePrizeMessage"),
      confirmLabel: t("actions.delete"),
      tone: "danger",
    }),
  });
  // Picking and drawing are offered when canChooseWinner allows it: no metric, not for packs, and
  // something left to give. Otherwise their entries are false, which Actions accepts in place of
  // an entry. Editing and deleting are there for each prize.
  const menuOf = (prize: Prize): Actions => [
    canChooseWinner(prize) && { label: t("actions.pickWinner"), onClick: () => setOpened({ dialog: "pick", prize }) },
    canChooseWinner(prize) && { label: t("actions.drawWinner"), onClick: () => setOpened({ dialog: "draw", prize }) },
    { label: t("actions.edit"), onClick: () => setOpened({ dialog: "edit", prize }) },
    { label: t("actions.delete"), variant: "danger", onClick: () => remove.start(prize) },
  ];
  // One button used in two places. It sits in the card's header unless the prizes are known to be
  // none, and then the empty state shows it instead. While the overview loads, the header has it
  // disabled, because the dialog would open without metrics to choose from.
  const add = (
    <Button
      startIcon={<Icon name="plus" />}
      disabled={!overview.data}
      onClick={() => setOpened({ dialog: "edit", prize: null })}
    >
      {t("actions.addPrize")}
    </Button>
  );

  // Both lists are sorted with toSorted, since a sort in place would reorder the arrays held in
  // the query cache. A rung's level follows from its place after sorting: rungs at 20, 5 and 10
  // tickets show as 5, 10 and 20, with places 0, 1 and 2. The ladder is shown for events alone.
  return (
    <>
      {scope.type === "event" && ladder.length > 0 && (
        <Card title={t("ladder.title")} subtitle={t("ladder.subtitle")}>
          <div className="tw:grid tw:grid-cols-[repeat(auto-fit,minmax(230px,1fr))] tw:gap-3">
            {ladder
              .toSorted((a, b) => a.tickets - b.tickets)
              .map(({ tickets, percent }, place) => (
                <RewardLevelProgress key={place} isMobile level={levelAt(place)} {...{ tickets, percent }} />
              ))}
          </div>
        </Card>
      )}
      <Card
        title={t("panel.prizes")}
        rightAction={overview.data?.prizes.length !== 0 && add}
        data-walkthrough={prizeAnchors.list}
      >
        <LoadState
          of={overview}
          failedTitle={t("error.prizesTitle")}
          isEmpty={({ prizes }) => !prizes.length}
          empty={
            <EmptyState
              iconName="trophy"
              title={t("empty.prizesTitle")}
              description={t("empty.prizesDescription")}
              actions={add}
            />
          }
        >
          {({ prizes }) => (
            <ul className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(100%,280px),1fr))] tw:gap-3">
              {prizes
                .toSorted((a, b) => a.sortOrder - b.sortOrder)
                .map((prize) => (
                  <PrizeCard key={prize.id} scope={scope} prize={prize} metrics={metrics} menu={menuOf(prize)} />
                ))}
            </ul>
          )}
        </LoadState>
      </Card>
      {opened?.dialog === "edit" && <PrizeDialog {...{ scope, metrics, packsEnabled, onClose }} prize={opened.prize} />}
      {opened?.dialog === "pick" && <PickWinnerDialog scope={scope} prize={opened.prize} onClose={onClose} />}
      {opened?.dialog === "draw" && <DrawWinnerDialog scope={scope} prize={opened.prize} onClose={onClose} />}
      {remove.dialog}
    </>
  );
}

/**
 * Shows one prize with its rule in words, its counts and its menu. For a moment that has been
 * judged, the sentence gives the date of that decision, and before that the planned one. The
 * remaining count appears when the prize has a limit, and a missing count then reads as 0.
 */
function PrizeCard({
  scope,
  prize,
  metrics,
  menu,
}: {
  scope: PrizeScope;
  prize: Prize;
  metrics: PrizeMetric[];
  /**
   * Built by the panel, because the entries open dialogs whose state lives there.
   */
  menu: Actions;
}) {
  const { t } = useTranslation("prizes");
  const format = useFormat();
  // These are translation keys, not texts. The sentence is finished below with the metric's label
  // and the date.
  const { earnedKey, earnedValues, awardedKey } = describePrize(prize, metrics);
  // Undefined if the prize has no metric or its key isn't listed. The sentence then gets the
  // "youChoose" text in place of a label.
  const metric = metricOf(prize, metrics);
  // Loaded for upgrades alone, since other prizes have no ticket type to look up.
  const types = useQuery({ ...ticketTypesQuery(scope.id), enabled: prize.prizeType === "ticket_upgrade" }).data;
  // Stays falsy until the types have loaded, so no warning flashes up meanwhile. With types 4 and
  // 7 and an upgrade to 9 it is true, and so it is for an empty list, as "every" holds when there
  // is nothing to test.
  const isTypeGone = prize.prizeType === "ticket_upgrade" && types?.every(({ id }) => id !== prize.upgradeTicketTypeId);
  return (
    <li className="tw:flex tw:flex-col tw:gap-2 tw:rounded-card tw:border tw:border-line tw:p-4">
      {prize.imageUrl && (
        <img src={prize.imageUrl} alt="" className="tw:h-36 tw:w-full tw:rounded-control tw:object-cover" />
      )}
      <div className="tw:flex tw:items-center tw:justify-between tw:gap-2">
        <h3 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{prize.name}</h3>
        <RowMenu actions={menu} name={prize.name} />
      </div>
      {prize.description && <p className="tw:wrap-anywhere">{prize.description}</p>}
      <p className="tw:grow tw:text-sm tw:text-ink-soft">
        {sentences(
          t(earnedKey, { ...earnedValues, metric: metric ? metricLabel(metric, t) : t("sentence.youChoose") }),
          prize.awardMoment === "at_moment" && prize.status.judgedAt
            ? t("sentence.decided", { date: format.moment(prize.status.judgedAt) })
            : t(awardedKey, { date: showStamp(scope, prize.awardAt, format) }),
        )}
      </p>
      {isTypeGone && <p className="tw:text-sm tw:text-danger">{problemText("upgrade_ticket_type_required")}</p>}
      <div className="tw:flex tw:flex-wrap tw:gap-1.5">
        <Badge variant="silver" text={t("card.awardsCount", { count: prize.status.awardsCount })} />
        {prize.quantityLimit !== null && (
          <Badge variant="orin" text={t("card.remaining", { count: prize.status.quantityRemaining ?? 0 })} />
        )}
        {prize.subjectType === "pack" && <Badge variant="pending" text={t("card.forPacks")} />}
      </div>
    </li>
  );
}
