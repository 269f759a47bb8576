import type { Context } from "hono";
import { Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { brandFor } from "../rights.ts";
import { table } from "../table.ts";
import { roleOn } from "../teams.ts";
import { toIso } from "../times.ts";
import type { BrandRow, UserRow, World } from "../world.ts";

export const BANK = "/api/brand/:brandId/banking";
export const PLATFORM_ACCOUNT_ID = "1";
/** The brand whose account is open from the start, and for how long it has been. */
export const SEEDED = { brandId: "10", days: 425 };

export interface AccountRow {
  /** The brand's. */
  id: string;
  status: "CREATED" | "SUBMITTED" | "ACTION_REQUIRED" | "ACTIVE" | "SUSPENDED";
  businessName: string;
  countryCode: string;
  email: string;
  openedAt: number;
  arePaymentsPaused?: boolean;
}

export const bankAccounts = table<AccountRow>((world) => [
  {
    id: SEEDED.brandId,
    status: "ACTIVE",
    businessName: "Lantern Hall Ltd",
    countryCode: "GB",
    email: "mara@lanternhall.example",
    openedAt: world.startedAt.getTime() - SEEDED.days * DAY,
  },
]);

export const toAccountAnswer = ({ id, status, businessName, countryCode, email, openedAt }: AccountRow) => ({
  account: {
    id: `acct_${id.padStart(8, "0")}`,
    status,
    created_at: toIso(openedAt),
    primary_contact: { email },
    account_details: {
      business_details: { business_name: businessName, business_address: { country_code: countryCode } },
    },
  },
  metadata: { status },
  platform_account_id: PLATFORM_ACCOUNT_ID,
});

export interface Bank {
  world: World;
  brand: BrandRow;
  user: UserRow;
  account: AccountRow;
  /** An owner or admin of the brand; the platform's staff only look on. */
  mayManage: boolean;
}

/** The brand of the path, where banking is switched on for it; it needn't have an account. */
export function bankingBrandFor(c: Context): BrandRow {
  const brand = brandFor(c, "brand.banking");
  refuseWhileOff(brand);
  return brand;
}

function refuseWhileOff({ isBankingEnabled }: BrandRow): void {
  if (!isBankingEnabled) throw new Refusal(403, "Zeviz is off for this brand", { code: "BANKING_NOT_ENABLED" });
}

export function accountOf(world: World, brandId: string): AccountRow {
  const account = bankAccounts(world).find(brandId);
  if (!account) throw new Refusal(404, "This brand has no account yet", { code: "ACCOUNT_NOT_FOUND" });
  return account;
}

/** The active account of the path's brand. To "manage" takes an owner or admin; to "pay" also that payments aren't paused. */
export function bankFor(c: Context, intent: "read" | "manage" | "pay" = "read"): Bank {
  const { world } = c.var;
  const brand = bankingBrandFor(c);
  const user = userOf(c, world);
  const account = accountOf(world, brand.id);
  const mayManage = ["owner", "admin"].includes(roleOn(world, user.id, "brand", brand.id) ?? "");
  if (account.status !== "ACTIVE") throw new Refusal(409, "This account isn't active", { code: "ACCOUNT_NOT_ACTIVE" });
  if (intent !== "read" && !mayManage)
    throw new Refusal(403, "Only an owner or admin can do this", { code: "NOT_OWNER_OR_ADMIN" });
  if (intent === "pay") refuseWhilePaused(account);
  return { world, brand, user, account, mayManage };
}

export function refuseWhilePaused({ arePaymentsPaused }: AccountRow): void {
  if (arePaymentsPaused) throw new Refusal(409, "Payments are paused for this account", { code: "TRANSFERS_PAUSED" });
}

/** For what pays without a request to the bank, such as a payment whose day has come. */
export function refuseWhileHeld(world: World, brandId: string): void {
  refuseWhileOff(world.brands.find(brandId)!);
  refuseWhilePaused(accountOf(world, brandId));
}

export function addAccountRead({ app, world }: Api): void {
  app.get(`${BANK}/account`, (c) => c.json(toAccountAnswer(accountOf(world, bankingBrandFor(c).id))));
}
