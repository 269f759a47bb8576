/*
 * Lets an organiser adjust an event's three cash back tiers with plus and minus buttons. The
 * section holds the ladder as one draft, and each tier reads and patches that draft through
 * `useForm`, so a step in one tier is at once visible to the limits of the others. `stepCashBack`
 * decides what a step does, and the order of the tiers is checked again as a whole before saving.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { Button } from "@/kit/actions/Button";
import { RewardLevelProgress } from "@/kit/charts/RewardLevelProgress";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { useCashBackLock } from "../../useCashBackLock";
import type { PrizeScope } from "../prize-scope";
import { levelAt } from "../RewardLadder";
import {
  isInOrder,
  ladderOf,
  ladderToAttributes,
  stepCashBack,
  TOP_REBATE,
  type CashBackLadder,
} from "../../cash-back";
import { RewardsSection } from "./RewardsSection";

export function CashBackSection({ event, ...section }: { event: Event; scope: PrizeScope; anchor: string }) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage.cashBack" });
  const isLocked = useCashBackLock(event);
  // `validate` yields false for a ladder in order, which stands for no error, and the message
  // otherwise. `savesAll` sends the whole ladder even after a single step, because `ladderOf` may
  // show values that the event doesn't store.
  return (
    <RewardsSection
      {...section}
      isOfEvent
      title={t("title")}
      hint={t("hint")}
      saved={ladderOf(event)}
      validate={(ladder) => ({ order: !isInOrder(ladder) && t("order") })}
      toAttributes={ladderToAttributes}
      savesAll
      isLocked={isLocked}
    >
      {isLocked && <Callout iconName="info">{t("locked")}</Callout>}
      <div className="tw:@container">
        <div className="tw:grid tw:gap-3 tw:@2xl:grid-cols-3">
          {([1, 2, 3] as const).map((tier) => (
            <RewardTierItem key={tier} tier={tier} isLocked={isLocked} />
          ))}
        </div>
      </div>
    </RewardsSection>
  );
}

/**
 * Must be rendered inside the section's form, since it has no state of its own.
 */
function RewardTierItem({ tier, isLocked }: { tier: 1 | 2 | 3; isLocked: boolean }) {
  const { t } = useTranslation("prizes", { keyPrefix: "rewardsPage.cashBack" });
  const { values, patch } = useForm<CashBackLadder>();
  // Relies on `stepCashBack` returning the very same object when no step is possible: the identity
  // check then disables the button. Returning an equal copy there would leave a button that does
  // nothing.
  const stepper = (name: keyof CashBackLadder, kind: "tickets" | "rebate") => (
    <div className="tw:flex tw:items-center tw:gap-2">
      <span className="tw:grow tw:text-sm tw:text-ink-soft">{t(`${kind}.label`)}</span>
      {([-1, 1] as const).map((direction) => (
        <Button
          key={direction}
          variant="tertiary"
          size="icon-compact"
          aria-label={t(`${kind}.${direction > 0 ? "up" : "down"}`, { tier })}
          startIcon={<Icon name={direction > 0 ? "plus" : "minus"} />}
          disabled={isLocked || stepCashBack(values, name, direction) === values}
          onClick={() => patch(stepCashBack(values, name, direction))}
        />
      ))}
    </div>
  );
  // Levels count from 0 and tiers from 1, hence `tier - 1`. The third tier's percentage is fixed
  // at `TOP_REBATE`, so it gets a stepper for tickets but none for the rebate.
  return (
    <div className="tw:flex tw:flex-col tw:gap-2 tw:rounded-card tw:border tw:border-line tw:p-3">
      <div aria-live="polite">
        <RewardLevelProgress
          isMobile
          level={levelAt(tier - 1)}
          tickets={values[`tier${tier}Tickets`]}
          percent={tier === 3 ? TOP_REBATE : values[`tier${tier}Percent`]}
        />
      </div>
      {stepper(`tier${tier}Tickets`, "tickets")}
      {tier !== 3 && stepper(`tier${tier}Percent`, "rebate")}
    </div>
  );
}
