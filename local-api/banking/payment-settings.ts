/*
 * Keeps each brand's rules for sending money: whether a second person has to send what someone
 * prepared, and how far each kind of work is automated. Reading and changing go through one row
 * per brand, made on first use. Other banking code enforces the approval rule by calling
 * `checkSecondPerson` before it sends. A change runs through all its checks before the first
 * write, so a refused one leaves the row as it was.
 */
import { readAttributes } from "../answers.ts";
import type { Api } from "../api.ts";
import { table } from "../table.ts";
import { roleOn } from "../teams.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { BANK, bankFor, type Bank } from "./account.ts";
import { bankRefusal, checkVersion, refuseInvalid } from "./wire.ts";

const MODES = ["off", "suggest", "auto"];

interface SettingsRow {
  id: string;
  version: number;
  approval: { required: boolean; updated_by: { name: string } | null; updated_at: string | null };
  automations: Record<string, string>;
}

const settings = table<SettingsRow>();

/**
 * Even a mere read adds the row, so callers always get one, at version 1 and with approval off.
 */
export const paymentSettingsOf = (world: World, id: string): SettingsRow =>
  settings(world).find(id) ??
  settings(world).add({
    id,
    version: 1,
    approval: { required: false, updated_by: null, updated_at: null },
    automations: {},
  });

/** Who did something, as the bank's records name them. */
export const toActor = ({ id, firstName, lastName }: UserRow) => ({ id, name: `${firstName} ${lastName}` });

/** Whether the user may not send what `preparedBy` (a user's id) has prepared. */
const needsSecondPerson = ({ world, brand, user }: Bank, preparedBy: string): boolean =>
  paymentSettingsOf(world, brand.id).approval.required && user.id === preparedBy;

/**
 * Passes silently while the brand doesn't require approval. Otherwise only the preparer is
 * stopped; the sender's role is left to the caller.
 */
export function checkSecondPerson(bank: Bank, preparedBy: string, item?: unknown): void {
  if (needsSecondPerson(bank, preparedBy))
    throw bankRefusal(403, "SECOND_PERSON_REQUIRED", "Another owner or admin needs to send this", item);
}

export function addPaymentSettings({ app, world }: Api): void {
  app.get(`${BANK}/settings`, (c) => c.json({ item: paymentSettingsOf(world, bankFor(c).brand.id) }));

  app.put(`${BANK}/settings`, async (c) => {
    const { brand, user } = bankFor(c, "manage");
    // An admin could otherwise switch off the second person, and then send what they have prepared.
    if (roleOn(world, user.id, "brand", brand.id) !== "owner")
      throw bankRefusal(403, "NOT_OWNER", "Only the brand's owner can change this");
    const sent = await readAttributes<Partial<SettingsRow> & { expected_version?: number }>(c);
    const item = paymentSettingsOf(world, brand.id);
    checkVersion(sent.expected_version, item);
    const modes = Object.values(sent.automations ?? {});
    refuseInvalid({ automations: !modes.every((mode) => MODES.includes(mode)) && "There is no such mode" });
    // `{ card_spend: "auto" }` passes, while "auto" for another kind is refused. "off" and
    // "suggest" are open to all kinds.
    if (Object.entries(sent.automations ?? {}).some(([kind, mode]) => mode === "auto" && kind !== "card_spend"))
      throw bankRefusal(422, "AUTOMATION_MODE_NOT_ALLOWED", "This kind of work always needs a person");
    if (sent.approval)
      item.approval = { required: !!sent.approval.required, updated_by: toActor(user), updated_at: toIso(world.now()) };
    // Laid over the old modes, so kinds that weren't sent keep theirs. `approval`, by contrast, is
    // replaced whole and stamped anew.
    item.automations = { ...item.automations, ...sent.automations };
    item.version += 1;
    return c.json({ item });
  });
}
