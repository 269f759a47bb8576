/*
 * Turns the deal fields of an offer into one translated line, through a function that a table
 * column can use directly as its renderer.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { comma } from "@/kit/values/sentences";
import type { VenueOffer } from "../work/records";
import { DEAL_KINDS } from "./offer-form";

type Deal = Pick<VenueOffer, "dealKind" | "guaranteeCents" | "currency" | "backendPercent" | "backendBasis"> &
  Partial<Pick<VenueOffer, "dealType">>;

/** Writes a deal in one line: "£450.00 or 70% of ticket sales, whichever is higher". One of another kind has its own words. */
export function useDealText() {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers" });
  const { money, percent } = useFormat();
  // An "other" deal with its own words skips the sentence templates, and a guarantee of null or 0
  // is then dropped, leaving the words alone. A kind that DEAL_KINDS doesn't list falls back to
  // the text for "other".
  return ({ dealKind, guaranteeCents, currency, backendPercent, backendBasis, dealType }: Deal): string =>
    dealKind === "other" && dealType
      ? [guaranteeCents && money(guaranteeCents, currency), dealType].filter(Boolean).join(comma())
      : t(`deal.${DEAL_KINDS.find((kind) => kind === dealKind) ?? "other"}`, {
          guarantee: money(guaranteeCents, currency),
          percent: percent(backendPercent),
          basis: backendBasis && t(`basisInText.${backendBasis}`),
        });
}
