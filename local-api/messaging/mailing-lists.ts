/*
 * Holds two sample mailing lists for one brand and offers them through a route that can list them
 * but not change them.
 */
import type { Api } from "../api.ts";
import { slugOf } from "../names.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";

export interface MailingListRow {
  id: string;
  brandId: string;
  slug: string;
  name: string;
  /** Who signs up has to confirm it by mail. */
  requires_double_optin: boolean;
}

/**
 * Ids count from 1 while places count from 0, so "Lantern letter" is list "1" and the only one
 * that asks for confirmation.
 */
export const mailingLists = table<MailingListRow>(() =>
  ["Lantern letter", "Supper club"].map((name, place) => ({
    id: String(place + 1),
    brandId: "10",
    slug: slugOf(name),
    name,
    requires_double_optin: place === 0,
  })),
);

export const addMailingListRoutes = (api: Api) =>
  addResource(api, {
    path: "brands/:brandId/mailing-lists",
    table: mailingLists,
    may: "brand.view",
    only: ["list"],
    arrange: (rows) => rows,
  });
