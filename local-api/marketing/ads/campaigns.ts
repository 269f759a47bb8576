/*
 * Runs a brand's ad campaigns, with the networks simulated on the world's clock. A campaign holds
 * one deployment for each chosen network; an Act is applied to deployments through onEach, which
 * reports one result apiece. Once a deployment exists, its status changes only through move, which
 * also keeps the runs that spending is computed from. Timers are not cancelled here: each callback
 * checks the status, and where it matters the saved date, again before it acts.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, MINUTE, SECOND } from "../../clock.ts";
import { paged } from "../../paging.ts";
import { addResource } from "../../resource.ts";
import { sum } from "../../rows.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import { toIso } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { spendingOf } from "./performance.ts";
import { adAccounts, adCampaigns, adCreatives, ADS, networkOf, type CampaignRow, type Deployment } from "./records.ts";

/** So that both recoveries can be tried: in each campaign these refuse their first launch, and their first pause. */
const FAILS_TO_LAUNCH = "tiktok";
const FAILS_TO_STOP = "google";

/** Acts on one network. It gives false where there was nothing to do, and a text where the network refused. */
type Act = (campaign: CampaignRow, deployment: Deployment) => string | false | void;

/**
 * Closes the open spending run, if there is one, and opens a new one only when the new status is
 * "active". Leaving out the error clears the last one.
 */
function move(
  world: World,
  campaign: CampaignRow,
  deployment: Deployment,
  status: Deployment["status"],
  error?: string,
): void {
  const now = +world.now();
  Object.assign(deployment, { status, last_error: error ?? null, last_synced_at: toIso(now) });
  // Runs that have already ended keep their end, because only a missing value is filled in.
  for (const run of deployment.runs) run.to ??= now;
  if (status !== "active") return;
  const { budget_mode, budget_cents, starts_at, ends_at, deployments } = campaign;
  // A lifetime budget of 70,000 over seven days with weight 1 of 2 gives 70,000 × 0.5 / 7 = 5,000
  // a day. The dates are read only in that mode, and unready has by then insisted on an end date.
  const days = budget_mode === "daily" ? 1 : (Date.parse(ends_at!) - Date.parse(starts_at!)) / DAY;
  // The sum takes in every deployment, whatever its status, so pausing one network does not hand
  // its share to the others.
  const share = deployment.budget_weight / sum(deployments, (each) => each.budget_weight);
  // A campaign shorter than a day counts as one full day, so the daily rate never exceeds the
  // network's share of the budget.
  deployment.runs.push({ from: now, perDay: (budget_cents! * share) / Math.max(days, 1) });
}

/**
 * The assignment at the end sets the flag and yields true, so the first call for the matching
 * network fails and later ones don't.
 */
function failsOnce(deployment: Deployment, network: string): boolean {
  return deployment.network === network && !deployment.hasFailedOnce && (deployment.hasFailedOnce = true);
}

const onEach = (campaign: CampaignRow, act: Act, deployments = campaign.deployments) =>
  deployments.map((deployment) => {
    const outcome = act(campaign, deployment);
    // Read after act has run, so the result shows the new status. A launch therefore reports
    // "queued", not what the timers bring later.
    const { network, status } = deployment;
    // A text gives ok false with that message, false gives ok true marked as a no-op, and
    // undefined gives a plain success.
    return { network, status, ok: !outcome, message: outcome || null, transition_noop: outcome === false };
  });

/**
 * The campaign becomes "paused" even if a network refuses. That network's deployment stays active
 * and goes on spending until pause is called again, when the ones already paused answer false.
 */
function pause(world: World, row: CampaignRow) {
  row.status = "paused";
  return onEach(row, (campaign, deployment) => {
    if (!["queued", "deploying", "active"].includes(deployment.status)) return false;
    if (deployment.status === "active" && failsOnce(deployment, FAILS_TO_STOP))
      return "The network didn't answer in time.";
    return move(world, campaign, deployment, "paused");
  });
}

/** Nobody advertises an event that is cancelled. A network that doesn't answer is asked again. */
export function stopAdsFor(world: World, event: EventRow): void {
  for (const row of adCampaigns(world).all(({ event_id }) => String(event_id) === event.id)) {
    // The start timer set by settle acts only on a "scheduled" campaign, so this also disarms it.
    if (row.status === "scheduled") row.status = "draft";
    if (row.status !== "active") continue;
    // The retry is skipped if the campaign has left "paused" in the meantime. By then the refusing
    // deployment has used up its one failure and stops.
    if (pause(world, row).some(({ ok }) => !ok))
      world.clock.after(MINUTE, () => row.status === "paused" && pause(world, row));
  }
}

export function addAdCampaignRoutes(api: Api): void {
  const { app, world } = api;
  const now = () => world.now().getTime();
  const isUnlaunched = ({ status }: CampaignRow) => status === "draft" || status === "scheduled";

  // Goes from "queued" to "deploying" after two seconds and to "active" or "failed" seven seconds
  // after the call. Pausing in between makes the waiting steps do nothing, as each expects the
  // status left by the one before.
  function deploy(campaign: CampaignRow, deployment: Deployment): void {
    move(world, campaign, deployment, "queued");
    // Without an ad the deployment waits in "queued" until the creative action attaches one and
    // calls deploy again.
    if (!deployment.creative_id) return;
    world.clock.after(
      2 * SECOND,
      () => deployment.status === "queued" && move(world, campaign, deployment, "deploying"),
    );
    world.clock.after(7 * SECOND, () => {
      if (deployment.status !== "deploying") return;
      if (failsOnce(deployment, FAILS_TO_LAUNCH))
        return move(world, campaign, deployment, "failed", "The request timed out.\nNothing was created.");
      // The id is given only when the launch succeeds, and resume takes its presence to mean that
      // the network already has the campaign.
      deployment.external_campaign_id = `${deployment.network}-2385${campaign.id}`;
      move(world, campaign, deployment, "active");
    });
  }

  // Only drafts and failures are launched, so deploying a running campaign again retries what
  // failed and leaves the rest alone.
  const launch: Act = (campaign, deployment) => {
    if (deployment.status !== "draft" && deployment.status !== "failed") return false;
    const [account] = adAccounts(world).all(
      (row) => row.brandId === campaign.brandId && row.network === deployment.network,
    );
    if (account?.status === "connected") return deploy(campaign, deployment);
    const problem = "The ad account isn't connected.";
    // The problem is stored on the deployment as well as returned, so it is still visible after
    // this answer.
    move(world, campaign, deployment, "failed", problem);
    return problem;
  };

  const resume: Act = (campaign, deployment) => {
    if (deployment.status !== "paused") return false;
    // A deployment paused before it ever went live has no external id and goes through the whole
    // queue again.
    return deployment.external_campaign_id ? move(world, campaign, deployment, "active") : deploy(campaign, deployment);
  };

  function start(campaign: CampaignRow) {
    // A first launch replaces a planned start with the present time. Retrying on an active
    // campaign keeps the original start, from which orders are credited.
    if (isUnlaunched(campaign)) campaign.starts_at = world.now().toISOString();
    campaign.status = "active";
    return onEach(campaign, launch);
  }

  // Moving an active deployment to "active" again ends its run and opens another at the same
  // moment with the new rate, so past spending keeps the old rate. The void hides the false of an
  // inactive one, which is then reported as a success.
  const reprice: Act = (campaign, deployment) =>
    void (deployment.status === "active" && move(world, campaign, deployment, "active"));

  /** Brings the deployments and the clock in line with what was saved. */
  function settle(row: CampaignRow): void {
    // Deployments of networks still chosen are kept with their runs, those of dropped networks
    // vanish, and new ones start as drafts with weight 1. On creation there are none yet.
    row.deployments = row.networks.map(
      (network) =>
        row.deployments?.find((one) => one.network === network) ?? {
          network,
          status: "draft",
          budget_weight: 1,
          runs: [],
        },
    );
    // Until launch the networks follow the campaign's own ad. Afterwards only the creative action
    // changes it, one network at a time.
    if (isUnlaunched(row)) for (const one of row.deployments) one.creative_id = row.creative_id?.toString() ?? null;
    // Must come after the deployments are rebuilt, because each share depends on the weights of
    // all of them.
    onEach(row, reprice);
    const { starts_at, ends_at } = row;
    // Every save of a scheduled campaign sets a timer. Comparing the date saved then with the
    // present one keeps the timers of earlier dates from starting it.
    if (row.status === "scheduled")
      world.clock.at(
        new Date(starts_at!),
        () => row.status === "scheduled" && row.starts_at === starts_at && start(row),
      );
    if (ends_at)
      world.clock.at(new Date(ends_at), () => {
        // An end date that has since been changed, or a campaign that isn't running or paused,
        // leaves this timer without effect.
        if (row.ends_at !== ends_at || (row.status !== "active" && row.status !== "paused")) return;
        row.status = "completed";
        for (const one of row.deployments) move(world, row, one, "completed");
      });
  }

  // Gives the reasons why a campaign can't run; false means no complaint. A budget of zero is
  // refused like a missing one.
  const unready = (row: CampaignRow) => ({
    networks: !row.networks.length && "Choose at least one network",
    budget_cents: !row.budget_cents && "Enter a budget",
    ends_at: row.ends_at
      ? Date.parse(row.ends_at) <= now() && "The end date has passed"
      : row.budget_mode === "lifetime" && "A total budget needs an end date",
  });

  const campaigns = addResource(api, {
    path: `${ADS}/campaigns`,
    table: adCampaigns,
    may: "brand.marketing",
    type: "ads-campaign",
    version: "version",
    list: paged.items,
    fields: {
      name: "",
      objective: "ticket_sales",
      event_id: null,
      networks: [],
      currency: "USD",
      budget_mode: "daily",
      budget_cents: null,
      starts_at: null,
      ends_at: null,
      destination_url: null,
      notes: null,
      suppress_purchasers: false,
      creative_id: null,
      status: "draft",
    },
    check(row, { before, sent }) {
      // On creation there is no earlier row, so this applies to edits only. After launch the
      // status is left to the actions below, which move the deployments along with it.
      if (before && !isUnlaunched(before) && ("status" in sent || "networks" in sent))
        throw new Refusal(422, "This campaign has already been launched");
      // Drafts may be incomplete, so unready is consulted only from "scheduled" on. The
      // unknown-network entry is spread in only when it applies, since a plain false would
      // overwrite unready's complaint about networks. The event is checked only if it differs from
      // the saved one.
      return {
        ...(["scheduled", "active", "paused"].includes(row.status) && unready(row)),
        name: !row.name.trim() && "Required",
        status: "status" in sent && !isUnlaunched(row) && "Must be draft or scheduled",
        starts_at: row.status === "scheduled" && !row.starts_at && "Required",
        event_id:
          row.event_id !== before?.event_id &&
          world.events.find(row.event_id ?? "")?.ownerId !== row.brandId &&
          "Choose one of this brand's events",
        ...(!row.networks.every(networkOf) && { networks: "There is no such network" }),
      };
    },
    onCreate(row) {
      settle(row);
      // Campaign 121 gets "ad-121", made from the id that exists only after creation.
      return { tag: `ad-${row.id}` };
    },
    onChange: settle,
    onRemove({ status, deployments }) {
      // Both are checked because a paused campaign can still have a network that refused to stop.
      if (status === "active" || deployments.some((one) => one.status === "active"))
        throw new Refusal(422, "Pause the campaign on every network before you delete it");
    },
    search: ({ name }) => [name],
    filters: ["status", "objective"],
    // The event's name and the spending are worked out at each reading, so the amount grows while
    // a run is open.
    show: (row) => ({
      ...row,
      event_name: world.events.find(row.event_id ?? "")?.displayName,
      spend_cents: sum(spendingOf(world, row), (day) => day.spend_cents),
    }),
  });

  // Refuses with a 409 unless the campaign's present status is listed in from, and answers with
  // the results that run returns.
  function addAction(name: string, from: string[], run: (row: CampaignRow, sent: Record<string, unknown>) => object[]) {
    app.post(`/api/${ADS}/campaigns/:id/${name}`, async (c) => {
      const row = await campaigns.rowFor(c);
      if (!from.includes(row.status)) throw new Refusal(409, `This campaign is ${row.status}`);
      return c.json({ data: { results: run(row, await readAttributes(c)) } });
    });
  }
  const OPEN = ["draft", "scheduled", "active", "paused"];

  // A campaign whose event can't be found passes; only a known, cancelled event is refused.
  function refuseCancelled({ event_id }: CampaignRow): void {
    const event = world.events.find(event_id ?? "");
    if (event && isCancelled(event)) throw new Refusal(422, `${event.displayName} is cancelled`);
  }

  addAction("deploy", ["draft", "scheduled", "active"], (row) => {
    refuseCancelled(row);
    refuseFields(unready(row));
    return start(row);
  });
  // "paused" is allowed too, so that a network which didn't stop the first time can be asked
  // again.
  addAction("pause", ["active", "paused"], (row) => pause(world, row));
  addAction("resume", ["paused"], (row) => {
    refuseCancelled(row);
    return onEach(Object.assign(row, { status: "active" }), resume);
  });

  addAction("creative", OPEN, (row, sent) => {
    const creative = adCreatives(world).find(String(sent.creative_id));
    if (creative?.brandId !== row.brandId) throw new Refusal(422, "There is no such ad");
    const attach: Act = (_, deployment) => {
      deployment.creative_id = creative.id;
      // A queued deployment was held back by the missing ad, or has its timers running already;
      // the status checks in deploy let one of them take each step.
      if (deployment.status === "queued") deploy(row, deployment);
    };
    return onEach(
      row,
      attach,
      row.deployments.filter(({ network }) => network === sent.network),
    );
  });

  // With a daily budget of 2,000, weights of 3 for Meta and 1 for Google give them 1,500 and 500 a
  // day. Networks left out keep their weight.
  addAction("budget", OPEN, (row, sent) => {
    const weights = (sent.weights ?? {}) as Record<string, number>;
    const isWhole = Object.values(weights).every((weight) => Number.isInteger(weight) && weight >= 1);
    refuseFields({ weights: !isWhole && "Each share must be a whole number of at least 1" });
    for (const one of row.deployments) one.budget_weight = weights[one.network] ?? one.budget_weight;
    // Repricing waits until all weights are set, or the first networks would be reckoned with a
    // mixed sum.
    return onEach(row, reprice);
  });
}
