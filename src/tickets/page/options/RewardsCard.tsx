/*
 * Lets the organiser switch referral rewards on or off and set the sales targets and rebates of
 * three tiers. Figures are written to the surrounding Formik form, except the third tier's rebate,
 * which is shown in a disabled input outside the form's fields. A lock from useCashBackLock
 * disables the tier figures but not the on/off choice. The hook at the end scrolls to the card
 * when the address asks for it and then takes that request out of the address.
 */
import { useFormikContext } from "formik";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { FigureInput } from "@/kernel/form/FigureInput";
import type { Event } from "@/kernel/events/event";
import { Card } from "@/kit/layout/Card";
import { FormControl } from "@/kit/form/FormControl";
import { FormField } from "@/kit/form/FormField";
import { Input } from "@/kit/inputs/Input";
import { Callout } from "@/kit/status/Callout";
import { eventTicketsSettingsWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { DEFAULT_LADDER, ladderToAttributes, TOP_REBATE } from "@/marketing/cash-back";
import { useCashBackLock } from "@/marketing/useCashBackLock";
import type { TicketOptions } from "./ticket-options";
import { TicketRadioGroup } from "./TicketRadioGroup";

/**
 * Serves both as the card's DOM id and as the value that the scrollTo parameter must have, so
 * links from elsewhere depend on it.
 */
const SECTION_ID = "rewards-system";
/**
 * Keyed by form field name, which lets the same object supply the placeholders and the list of
 * fields to look through for missing figures.
 */
const USUAL = ladderToAttributes(DEFAULT_LADDER);

/** The highest tier's rebate is the platform's to set. */
export function RewardsCard({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "ticketOptions" });
  const { values, errors, setFieldValue } = useFormikContext<TicketOptions>();
  // Tier figures are validated even while rewards are off. If "101" is typed as a percentage and
  // rewards are then switched off, this keeps the fields in view, so that the error blocking the
  // save can be found.
  const hasTierError = Object.keys(errors).some((name) => name.startsWith("referralTier"));
  // An empty figure and "0" both count as missing here, and one such field is enough for the note
  // about the usual figures to appear.
  const hasUsualFigure = Object.keys(USUAL).some((name) => !Number(values[name as keyof TicketOptions]));
  const isLocked = useCashBackLock(event);
  useScrollRequest();
  // Called as a plain function, not used as a component: a component defined during render would
  // be a new type each time, and its input would lose focus at every keystroke. The onChange must
  // follow the spread field to replace Formik's own handler, because FigureInput hands over a
  // value, not an event.
  const figure = (name: string, label: string, endIcon?: string) => (
    <FormField name={name} label={label}>
      {({ field, helpers }) => (
        <FigureInput
          {...field}
          onChange={helpers.setValue}
          placeholder={String(USUAL[name])}
          endIcon={endIcon}
          disabled={isLocked}
        />
      )}
    </FormField>
  );

  // The stored flag says "disabled" while the question asks "on or off", so the radio value is its
  // inverse in both directions. In the third tier's rebate a stored 0 falls back to TOP_REBATE,
  // just as a missing one does.
  return (
    <Card
      id={SECTION_ID}
      title={t("rewardsTitle")}
      icon="rebates"
      className="tw:scroll-mt-20"
      data-walkthrough={eventTicketsSettingsWalkthrough.anchors.rewards}
    >
      <TicketRadioGroup
        id="rewards"
        title={t("rewardsQuestion")}
        info={t("rewardsInfo")}
        value={values.flagDisableReferral ? "off" : "on"}
        onChange={(choice) => setFieldValue("flagDisableReferral", choice === "off")}
        options={[
          { value: "on", label: t("rewardsOn"), text: t("rewardsOnText") },
          { value: "off", label: t("rewardsOff"), text: t("rewardsOffText") },
        ]}
      >
        {isLocked && !values.flagDisableReferral && <Callout iconName="info">{t("rewardsLocked")}</Callout>}
        {(!values.flagDisableReferral || hasTierError) && (
          <div className="tw:mt-1 tw:grid tw:gap-4 tw:@xl:grid-cols-3">
            {[1, 2, 3].map((tier) => (
              <div key={tier} className="tw:grid tw:grid-cols-[3fr_2fr] tw:content-start tw:gap-3 tw:@xl:grid-cols-1">
                {figure(`referralTier${tier}Sales`, t("tierSales", { tier }))}
                {tier < 3 ? (
                  figure(`referralTier${tier}Percentage`, t("tierPercentage", { tier }), "%")
                ) : (
                  <FormControl label={t("tierPercentage", { tier })} htmlFor="topRebate">
                    <Input id="topRebate" value={event.referralTier3Percentage || TOP_REBATE} endIcon="%" disabled />
                  </FormControl>
                )}
              </div>
            ))}
            {hasUsualFigure && <p className="tw:col-span-full tw:text-sm tw:text-ink-soft">{t("usualFigures")}</p>}
          </div>
        )}
      </TicketRadioGroup>
    </Card>
  );
}

/** Other pages link to this section; the address's request for it is served once. */
function useScrollRequest(): void {
  const [search, setSearch] = useSearchParams();
  useEffect(() => {
    // Both parameters have to match. This also ends the cycle: removing scrollTo below changes the
    // search, the effect runs again and stops here.
    if (search.get("scrollTo") !== SECTION_ID || search.get("tab") !== "settings") return undefined;
    // After the frame has put the newly opened page at its top.
    const frame = requestAnimationFrame(() => {
      // If the section isn't on the page nothing scrolls, but the request is still removed.
      document.getElementById(SECTION_ID)?.scrollIntoView({ behavior: "smooth", block: "start" });
      // "?tab=settings&scrollTo=rewards-system" becomes "?tab=settings"; filtering the pairs also
      // keeps parameters that occur more than once.
      const others = [...search].filter(([name]) => name !== "scrollTo");
      // Replacing the history entry keeps Back from returning to the request, and
      // preventScrollReset stops the router from jumping to the top during the smooth scroll.
      setSearch(others, { replace: true, preventScrollReset: true });
    });
    // Leaving the page, or a new search, before the frame comes must not scroll or rewrite the
    // address afterwards.
    return () => cancelAnimationFrame(frame);
  }, [search, setSearch]);
}
