/*
 * Serves the customers, products and prices that a brand bills with. Customers and products share
 * `save`, which creates a row or changes the one named in the path, while prices have routes of
 * their own because their amount depends on the pricing model. Rows are looked up through `ownRow`
 * and `ownRows`, and answers leave out `brandId`. Creation goes through `oncePerRequestKey`.
 */
import type { Context } from "hono";
import type { Api } from "../../api.ts";
import { searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import type { Table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { BANK, bankFor } from "../account.ts";
import { billingCustomers, prices, products, toCharge, type Owned, type PriceRow } from "../invoices.ts";
import { readMoney } from "../money.ts";
import { bankPage, refuseInvalid } from "../wire.ts";
import { emptied, isWithin, ownRow, ownRows, picked } from "./owned.ts";

/**
 * The field names that `save` takes from a request body. A field missing here is not stored,
 * however it is sent.
 */
const CUSTOMER = ["type", "name", "email", "phone_number", "description", "nickname", "metadata", "address"];
const PRODUCT = ["name", "description", "unit"];

const toAnswer = ({ brandId: _brandId, ...row }: Owned) => row;
/**
 * The stored amount and flag are replaced by a model name and a single amount under the key that
 * fits it.
 */
function toPriceAnswer(row: PriceRow) {
  const { amount: _amount, isFlat, ...price } = row;
  return { ...toAnswer(price), pricing_model: isFlat ? "FLAT" : "PER_UNIT", ...toCharge(row, row.currency) };
}

/** Creates a named record, or changes the one of the path. */
async function save<Row extends Owned & { name: string }>(c: Context, of: Table<Row>, names: string[]) {
  const { world, brand } = bankFor(c, "manage");
  const before = c.req.param("id") ? ownRow(c, of) : undefined;
  // Later spreads win: defaults, then the stored row, then blanks for a PUT, then what was sent. A
  // PUT therefore clears fields that are left out, except the address, while a POST to an update
  // path keeps them.
  const next = {
    brandId: brand.id,
    created_at: toIso(world.now()),
    ...before,
    ...(c.req.method === "PUT" && emptied(names.filter((name) => name !== "address"))),
    ...picked(await c.req.json(), names),
  } as Row;
  // The merged row is checked, so an update that leaves the name out passes on the stored one.
  refuseInvalid({ name: !next.name?.trim() && "Name is required" });
  return toAnswer(
    before ? of(world).change(before.id, next) : oncePerRequestKey(c, world, () => of(world).create(next)),
  );
}

export function addBillingCatalogue({ app, world }: Api): void {
  const CUSTOMERS = `${BANK}/billing-customers`;
  app.get(CUSTOMERS, (c) => {
    const rows = ownRows(c, billingCustomers).filter((row) => isWithin(c, "created", row.created_at));
    const found = searchIn(rows, c.req.query(), ({ name, email }) => [name, email]);
    return c.json(bankPage(c, found, toAnswer, "pageFromZero"));
  });
  app.get(`${CUSTOMERS}/:id`, (c) => c.json({ data: toAnswer(ownRow(c, billingCustomers)) }));
  app.post(CUSTOMERS, async (c) => c.json({ customer: await save(c, billingCustomers, CUSTOMER) }, 201));
  app.put(`${CUSTOMERS}/:id`, async (c) => c.json({ customer: await save(c, billingCustomers, CUSTOMER) }));

  app.get(`${BANK}/products`, (c) => c.json(bankPage(c, ownRows(c, products), toAnswer, "pageFromZero")));
  app.post(`${BANK}/products`, async (c) => c.json(await save(c, products, PRODUCT), 201));
  // A POST, so `save` merges: sending only a unit keeps the name and description.
  app.post(`${BANK}/products/:id/update`, async (c) => c.json(await save(c, products, PRODUCT)));

  app.get(`${BANK}/prices`, (c) => c.json(bankPage(c, ownRows(c, prices), toPriceAnswer, "pageFromZero")));
  app.post(`${BANK}/prices`, async (c) => {
    const sent = await c.req.json();
    // The product has to be found among the brand's own, and the price takes its `brandId` from
    // there.
    const { id: product_id, brandId } = ownRow(c, products, String(sent.product_id));
    // Any model other than "FLAT" counts as per unit, and this also decides which amount field is
    // read.
    const isFlat = sent.pricing_model === "FLAT";
    const money = readMoney(isFlat ? sent.flat_amount : sent.unit_amount, sent.currency);
    const price = { ...money, product_id, brandId, isFlat, active: true, created_at: toIso(world.now()) };
    return c.json(toPriceAnswer(oncePerRequestKey(c, world, () => prices(world).create(price))), 201);
  });
  app.post(`${BANK}/prices/:id/update`, async (c) => {
    const price = ownRow(c, prices);
    // Only `active` can change here. If it is missing or null, the price keeps its present state.
    price.active = !!((await c.req.json()).active ?? price.active);
    return c.json(toPriceAnswer(price));
  });
}
