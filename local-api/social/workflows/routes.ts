/*
 * Serves a brand's auto-replies over HTTP: the stored rows with their figures, the ready-made
 * templates, the runs and sign-ups of one auto-reply, and the launch that turns collected sign-ups
 * into invitations. Figures and the purchased state are worked out on each request from runs,
 * links and orders, and are not stored with the row. Launch moves sign-ups from ready to invited,
 * and signupStatusOf reports them as purchased once an order has come through the fan's own link.
 * Both find that link by workflow, event and fan, so these keys have to stay the same in both
 * places.
 */
import { Refusal } from "../../answers.ts";
import type { AddRoutes } from "../../api.ts";
import { sendMessage } from "../../outside/messages.ts";
import { paged, pageOf } from "../../paging.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { isCancelled, ticketTypes } from "../../tickets/inventory.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts } from "../network/accounts.ts";
import { accountOf, fanOf, messageFan, windowEndOf } from "../network/conversations.ts";
import { addressOf, linkOf, ordersThrough, salesThrough } from "../network/links.ts";
import { addAnswers, fillIn } from "./answers.ts";
import { inviteFan } from "./fan-invitations.ts";
import { templatesFor } from "./templates.ts";
import { newWorkflow, signups, workflowRuns, workflows, type SignupRow, type WorkflowRow } from "./workflows.ts";

const PATH = "brand/:brandId/social/workflows";
const RIGHT = "brand.social.workflows";

function show(world: World, { id, brandId, ...row }: WorkflowRow) {
  // Runs refer to their workflow by number while table ids are strings, so without the conversion
  // the strict comparison would match nothing.
  const runs = workflowRuns(world).all(({ workflow_id }) => workflow_id === Number(id));
  return {
    ...row,
    id: Number(id),
    brand_id: Number(brandId),
    platform: accounts(world).find(row.account_id)?.platform,
    stats: { runs: runs.length, dms_sent: runs.filter(({ status }) => status === "sent").length },
    results: salesThrough(world, `workflow:${id}`),
  };
}

/** Whoever has bought through the invitation has moved on. */
export function signupStatusOf(world: World, { workflow_id, social_user_id, status }: SignupRow): string {
  const row = workflows(world).find(workflow_id)!;
  if (status !== "invited") return status;
  // These are the same keys that inviteFan passes, so this is the link that carried the
  // invitation, and an order's socialLinkId can be matched against its id.
  const own = linkOf(world, `workflow:${row.id}`, row.action_config.event_id!, String(social_user_id));
  return ordersThrough(world, `workflow:${row.id}`).some((order) => order.socialLinkId === own.id)
    ? "purchased"
    : status;
}

const addWorkflows: AddRoutes = (api) => {
  const { app, world } = api;

  app.get(`/api/${PATH}/templates`, (c) => {
    const brand = brandFor(c, RIGHT);
    const event = world.events.find(c.req.query("event_id"));
    // An unknown event gives undefined here, which differs from the brand's id too, so a missing
    // event and another brand's event get the same 404.
    if (event?.ownerId !== brand.id) throw new Refusal(404, "This event doesn't exist");
    return c.json({ data: { event_id: Number(event.id), templates: templatesFor(world, brand.id, event) } });
  });

  const { addAction, rowFor } = addResource(api, {
    path: PATH,
    table: workflows,
    may: RIGHT,
    version: "lock_version",
    fields: {
      account_id: 0,
      name: "",
      status: "paused",
      trigger_type: "comment_keyword",
      trigger_config: {} as WorkflowRow["trigger_config"],
      action_type: "send_invitation_dm",
      action_config: {},
    },
    // Each entry is either false or the text to show. An account that isn't found fails the brand
    // comparison like one of another brand, and only a row set to active needs a connected
    // account.
    check({ account_id, name, status, brandId }) {
      const account = accounts(world).find(account_id);
      return {
        name: !name.trim() && "Enter a name",
        account_id: account?.brandId !== brandId && "Choose one of the brand's accounts",
        status: status === "active" && account?.status !== "active" && "Reconnect this account first",
      };
    },
    // newWorkflow spreads the sent settings over its own defaults, so a sent status of "active"
    // would win there. Setting it again afterwards makes each new auto-reply start paused.
    onCreate: (row, { user }) => ({ ...newWorkflow(world, row.brandId, row, user.id), status: "paused" as const }),
    onChange: () => ({ updated_at: toApiTime(world.now()) }),
    show: (row) => show(world, row),
    perPage: 20,
    list: paged.items,
  });

  app.get(`/api/${PATH}/:id/runs`, async (c) => {
    const row = await rowFor(c);
    // The table keeps runs from the oldest to the newest; reversing the found copy puts the latest
    // on the first page.
    const found = workflowRuns(world)
      .all(({ workflow_id }) => workflow_id === Number(row.id))
      .toReversed()
      .map((run) => ({ ...run, fan_username: fanOf(world, run).username }));
    return c.json(paged.items(pageOf(found, c.req.query(), 20)));
  });

  app.get(`/api/${PATH}/:id/signups`, async (c) => {
    const row = await rowFor(c);
    // Kept apart from the filtered page below, because the summary has to count the sign-ups of
    // every status.
    const all = signups(world)
      .all(({ workflow_id }) => workflow_id === Number(row.id))
      .toReversed()
      .map((signup) => {
        const { name, username, profile_picture_url, follows_account } = fanOf(world, signup);
        // The first name is what stands before the first space, so "Robin Example" gives "Robin";
        // a fan without a name gets null.
        const fan = { first_name: name?.split(" ")[0] ?? null, username, profile_picture_url };
        // The worked-out status comes after the spread so that it replaces the stored one: an
        // invited fan who has bought is shown, filtered and counted as purchased.
        return { ...signup, ...fan, status: signupStatusOf(world, signup), is_following: !!follows_account };
      });
    const { status } = c.req.query();
    const { data } = paged.items(
      pageOf(
        all.filter((signup) => !status || signup.status === status),
        c.req.query(),
        25,
      ),
    );
    const summary = Object.fromEntries(
      [...groupBy(all, (signup) => signup.status)].map(([name, rows]) => [name, rows.length]),
    );
    return c.json({ data: { ...data, summary } });
  });

  addAction("launch", (row, { sent }) => {
    const { email_subject: subject, email_body: text, dm_message } = sent as Record<string, string>;
    const { ticket_type_ids = [] } = sent as { ticket_type_ids?: number[] };
    // All refusals in this action come before the loop, so a refused launch has sent nothing and
    // changed no sign-up.
    if (!subject?.trim() || !text?.trim() || !dm_message?.includes("{link}"))
      throw new Refusal(422, "Write the email and the message, with {link} in it");
    const event = world.events.find(row.action_config.event_id);
    if (!event || isCancelled(event)) throw new Refusal(422, "This event doesn't take place");
    // The dialog doesn't show what was deleted since.
    const ticketTypeIds = ticket_type_ids.filter((id) => ticketTypes(world).find(id)?.eventId === event.id);
    // Only ready sign-ups are taken and the loop marks them as invited, so a later launch reaches
    // just those who became ready since.
    const ready = signups(world).all((each) => each.workflow_id === Number(row.id) && each.status === "ready");
    if (!ready.length) throw new Refusal(422, "No fans are ready to invite yet");
    const at = toApiTime(world.now());
    const account = accountOf(world, row);
    for (const signup of ready) {
      const fan = fanOf(world, signup);
      // inviteFan has to run first, since it puts the invitation's token on the link whose address
      // is read here. Only the path is passed on, without the host.
      const path = new URL(addressOf(world, inviteFan(world, row, fan, ticketTypeIds)));
      sendMessage(world, { to: signup.email!, subject, text, link: { label: "Your invitation", path: path.pathname } });
      // The email goes to each ready fan, but the direct message only while the fan's messaging
      // window is open. No window counts as 0, which is in the past.
      if ((windowEndOf(world, account, fan) ?? 0) > Number(world.now()))
        messageFan(world, account, fan, fillIn(world, dm_message, row, fan), "Auto-reply");
      // The table hands out its own rows and not copies, so this assignment is what stores the new
      // state.
      Object.assign(signup, { status: "invited", invited_at: at, updated_at: at });
    }
    return { last_triggered_at: at };
  });
};

export const workflowsRoutes: AddRoutes[] = [addWorkflows, addAnswers];
