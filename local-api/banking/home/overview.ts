/*
 * Serves two routes. One answers the user with their last payment for the brand that is still
 * PROCESSING, or with a null action. The other lets staff turn a brand's banking on or off, and
 * changes nothing unless the brand exists and a reason is given.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { userFor } from "../../rights.ts";
import { BANK, bankFor } from "../account.ts";
import { toMoney } from "../money.ts";
import { payments } from "../payments.ts";
import { requireSca } from "../security.ts";

/** The user's latest payment that has left and hasn't arrived. */
export function addPendingPayment({ app, world }: Api): void {
  app.get(`${BANK}/pending-payment`, (c) => {
    const { brand, user } = bankFor(c);
    const row = payments(world)
      .all(({ brandId, createdBy, status }) => brandId === brand.id && createdBy === user.id && status === "PROCESSING")
      .at(-1);
    // With no payment to show, requireSca isn't called.
    if (row) requireSca(c, brand.id);
    return c.json({ action: row ? { transfer_id: row.id, recipient_name: row.recipientName, ...toMoney(row) } : null });
  });
}

export function addStaffSwitch({ app, world }: Api): void {
  app.post("/api/admin/brands/:brandId/vault", async (c) => {
    userFor(c, "staff.switchBanking");
    const brand = world.brands.find(c.req.param("brandId"));
    if (!brand) throw new Refusal(404, "There is no such brand");
    const { enabled, reason } = await readAttributes<{ enabled?: boolean; reason?: string }>(c);
    refuseFields({ reason: !reason?.trim() && "Enter a reason." });
    // Leaving enabled out of the body counts as false, and so turns banking off.
    world.brands.change(brand.id, { isBankingEnabled: !!enabled });
    return c.body(null, 204);
  });
}
