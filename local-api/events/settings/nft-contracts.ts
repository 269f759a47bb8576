/*
 * Keeps at most one contract for each event and plays its deployment with timers on the world's
 * clock. A contract has no status at first, then goes to deploying and deployed. Each step for the
 * chain is logged as an interaction, which moves on by itself after the response has gone out, so
 * a client has to ask again to see it.
 */
import type { Context } from "hono";
import type { NftContractFormValues } from "../../../src/events/settings/nft/contract.ts";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import { table } from "../../table.ts";

interface ContractRow {
  /** The event's. */
  id: string;
  values: NftContractFormValues;
  status?: "deploying" | "deployed";
  interactions: { action: string; status: "new" | "pending" | "done" }[];
}

const contracts = table<ContractRow>();

/**
 * These are required on every write, and can't change once a deployment has begun.
 */
const ON_CHAIN = ["name", "symbol", "networkType", "address"] as const;

export function addNftContractRoutes({ app, world }: Api): void {
  const path = "/api/events/:eventId/contract";
  const resourceOf = ({ id, values, status }: ContractRow) => ({
    id,
    type: "contract",
    attributes: { ...values, status },
  });

  function contractOf(c: Context): ContractRow {
    const contract = contracts(world).find(eventFor(c, "event.manage").id);
    if (!contract) throw new Refusal(404, "Contract not found");
    return contract;
  }

  async function readValues(c: Context): Promise<NftContractFormValues> {
    const values = await readAttributes<NftContractFormValues>(c);
    refuseFields(Object.fromEntries(ON_CHAIN.map((name) => [name, !values[name] && "Required"])));
    return values;
  }

  // Both delays count from the call: pending after 2 seconds, done after 8, so 6 seconds lie
  // between them. The timers change the very object that was pushed, and onDone runs right after
  // the interaction is done.
  function broadcast(contract: ContractRow, action: string, onDone?: () => void): void {
    const interaction: ContractRow["interactions"][number] = { action, status: "new" };
    contract.interactions.push(interaction);
    world.clock.after(2 * SECOND, () => (interaction.status = "pending"));
    world.clock.after(8 * SECOND, () => {
      interaction.status = "done";
      onDone?.();
    });
  }

  app.get(path, (c) => c.json({ data: resourceOf(contractOf(c)) }));
  app.get(`${path}/interactions`, (c) => c.json({ data: { attributes: contractOf(c).interactions } }));

  app.post(path, async (c) => {
    const { id } = eventFor(c, "event.manage");
    const values = await readValues(c);
    const contract = oncePerRequestKey(c, world, () => {
      // A contract has its event's id, so this lookup is what keeps an event to one contract.
      if (contracts(world).find(id)) throw new Refusal(409, "This event has a contract already", { code: "exists" });
      return contracts(world).add({ id, values, interactions: [] });
    });
    return c.json({ data: resourceOf(contract) }, 201);
  });

  app.put(path, async (c) => {
    const contract = contractOf(c);
    const values = await readValues(c);
    // Any status counts, deploying included. One changed value among these refuses the whole save,
    // and the refusal travels in contractUpdate with an ordinary 200, so a client must read it
    // there.
    const error = !!contract.status && ON_CHAIN.some((name) => values[name] !== contract.values[name]);
    if (!error) contract.values = values;
    // Before deployment a save only replaces the values; afterwards it also logs an update of the
    // metadata.
    if (!error && contract.status) broadcast(contract, "token-metadata-update");
    const message = error ? "A deployed contract keeps its name, symbol, network and owner" : "";
    return c.json({ contractUpdate: { error, message }, tokenUpdate: { error: false, message: "" } });
  });

  app.post(`${path}/deploy`, (c) => {
    const contract = contractOf(c);
    // The status is tested before the next line sets it, so a repeated request starts no second
    // deployment. There ??= leaves a contract that is already deployed as it is.
    if (!contract.status) broadcast(contract, "deploy", () => (contract.status = "deployed"));
    contract.status ??= "deploying";
    return c.json({ data: resourceOf(contract) });
  });
}
