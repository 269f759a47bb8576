/*
 * Turns a trader's load-in time, vehicles, products and accepted terms into short texts and lists
 * those that came out non-empty. Below them it shows when the page was last opened and, for a user
 * who may manage, the buttons to send or stop it. Both actions come from useTraderActions, so
 * their pending flags and the dialog for stopping live there and nothing is kept in state here.
 */
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Part } from "@/kit/layout/Part";
import { comma } from "@/kit/values/sentences";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { Trader } from "../traders";
import { useTraderActions } from "./useTraderActions";
import { useTraderLabels } from "../useTraderLabels";

/** What a trader has entered on their own page, and the link that opens it. */
export function TraderOwnPage({ trader, canManage }: { trader: Trader; canManage: boolean }) {
  const { vendorsT: t, money, instant } = useTraderLabels();
  const { timezone: timeZone, currency: eventCurrency } = useOpenEvent();
  const { sendPage, stopPage } = useTraderActions(useWorkspace().eventId);
  // Products fall back to an empty list because mapping undefined would throw. Vehicles get no
  // default and must be an array.
  const { page, loadIn, vehicles, products = [], acceptedTerms, pitchFee } = trader;
  // The fee's own currency wins over the event's. Using || lets an empty string fall through as
  // well as a missing value.
  const currency = pitchFee?.currency || eventCurrency?.currency || "GBP";
  // The keys double as the endings of the portal.facts labels, and their order is the order of the
  // rows. An absent load-in stays falsy and an empty list joins to "", which is what the filter
  // below relies on.
  const facts = {
    loadIn: loadIn && [instant(loadIn.startsAt, { timeZone }), loadIn.label].filter(Boolean).join(" · "),
    vehicles: vehicles.map(({ vehicle, plate }) => [vehicle, plate].filter(Boolean).join(" ")).join(comma()),
    products: products
      .map(({ name, priceCents }) => [name, money(priceCents, currency)].filter(Boolean).join(" "))
      .join(comma()),
    terms: acceptedTerms && [acceptedTerms.by, instant(acceptedTerms.at)].join(" · "),
  };
  const known = Object.entries(facts).filter(([, value]) => value);
  return (
    <Part title={t("portal.title")}>
      {known.length > 0 && (
        <DefinitionList layout="rows">
          {known.map(([name, value]) => (
            <DefinitionItem key={name} label={t(`portal.facts.${name}`)}>
              {value}
            </DefinitionItem>
          ))}
        </DefinitionList>
      )}
      <p className="tw:text-sm tw:text-ink-soft tw:empty:hidden">
        {page?.openedAt && t("portal.lastOpened", { when: instant(page.openedAt) })}
      </p>
      {canManage && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {trader.email && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={sendPage.isPending}
              onClick={() => sendPage.start(trader)}
            >
              {t("portal.send")}
            </Button>
          )}
          {page && (
            <Button size="sm" variant="tertiary" isLoading={stopPage.isPending} onClick={() => stopPage.start(trader)}>
              {t("portal.stop")}
            </Button>
          )}
        </div>
      )}
      {stopPage.dialog}
    </Part>
  );
}
