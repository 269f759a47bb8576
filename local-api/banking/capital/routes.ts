/*
 * Joins the capital part of the bank to the rest: it runs each add function of the folder on the
 * same api, has deposits passed on to the repayment code, and adds a page of account ids that are
 * still unconfirmed. The page is built from the rows in the world's tables, both templates and
 * materializations, and a row is listed while its isConfirmed is false.
 */
import { html } from "hono/html";
import type { Api } from "../../api.ts";
import { addOutsidePage } from "../../outside/frame.ts";
import { onDeposit } from "../ledger.ts";
import { addAgreementRoutes } from "./agreements.ts";
import { addLender } from "./lender.ts";
import { addPortalRoutes } from "./portal.ts";
import { addProviderRoutes, addRecipient } from "./providers.ts";
import { brandNameOf, destinations, FERNBANK_ACCOUNT, materializations, templates } from "./records.ts";
import { repayFrom } from "./repayments.ts";

function addUnconfirmedAccounts(api: Api): void {
  const { world } = api;
  const about = "Read the ids of the capital providers' accounts that the bank has yet to confirm.";
  const card = (name: string | undefined, id: string) =>
    html`<article>
      <h2>${name}</h2>
      <code>${id}</code>
    </article>`;
  // Both kinds of row carry isConfirmed, so one test serves both lists.
  const waits = ({ isConfirmed }: { isConfirmed: boolean }) => !isConfirmed;
  addOutsidePage(api, { name: "bank-unconfirmed", title: "Unconfirmed bank accounts", about }, () => [
    html`<p>An account whose number ends in 9999 waits here until its id is entered in the dashboard.</p>`,
    ...templates(world)
      .all(waits)
      .map((row) => card(destinations(world).find(row.destinationId)?.display_name, row.beneficiaryId)),
    ...materializations(world)
      .all(waits)
      .map((row) => card(brandNameOf(world, row.brandId), row.beneficiaryId)),
  ]);
}

export function addCapitalRoutes(api: Api): void {
  const { world } = api;
  // Needs a materialization with the id "1" to exist, since nothing handles its absence.
  addRecipient(world, materializations(world).find("1")!, FERNBANK_ACCOUNT);
  onDeposit(world, "capital", (brandId, deposit) => repayFrom(world, brandId, deposit));
  for (const add of [addProviderRoutes, addAgreementRoutes, addPortalRoutes, addLender, addUnconfirmedAccounts])
    add(api);
}
