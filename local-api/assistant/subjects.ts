// Which event or brand a prompt is about, and whether its writer may ask that.
import { may, type RightOn } from "../rights.ts";
import { salesOf } from "../sales/ledger.ts";
import { isCancelled } from "../tickets/inventory.ts";
import type { BrandRow, EventRow } from "../world.ts";
import { hasEnded } from "../events/event-day.ts";
import { say, type Scene, type Script, type Steps } from "./assistant-scripts.ts";

const NOT_ALLOWED = "Your role doesn't allow that here. An owner or admin can help you.";

/** The user's events, earliest first; on a brand's page, those of that brand. */
export function eventsOf({ world, user, turn }: Scene): EventRow[] {
  const brandId = turn.context?.brand_id;
  return world.events
    .all(({ id, ownerId }) => (!brandId || ownerId === String(brandId)) && may(world, user, "event.view", id))
    .toSorted((one, other) => (one.startDate ?? "").localeCompare(other.startDate ?? ""));
}

export const isOver = ({ world }: Scene, event: EventRow): boolean => hasEnded(world, event);

/** The one that the prompt names, else the page's. Of several with that name, it is the page's or the next. */
function namedEvent(scene: Scene): EventRow | undefined {
  const { prompt, context } = scene.turn;
  const fitting = eventsOf(scene).filter(({ displayName }) => prompt.toLowerCase().includes(displayName.toLowerCase()));
  const longest = Math.max(...fitting.map(({ displayName }) => displayName.length));
  const alike = fitting.filter(({ displayName }) => displayName.length === longest);
  const named =
    alike.find(({ id }) => id === String(context?.event_id)) ??
    alike.find((event) => !isOver(scene, event)) ??
    alike.at(-1);
  return scene.world.events.find(/\bevent #?(\d+)/i.exec(prompt)?.[1] ?? named?.id ?? context?.event_id ?? undefined);
}

/** Somebody may lose the right between the question and their approval, which then counts for nothing. */
function* asAllowed(isAllowed: () => boolean, begin: () => Steps): Steps {
  if (!isAllowed()) return yield* say(NOT_ALLOWED);
  const steps = begin();
  let step = steps.next();
  while (!step.done) {
    const answer = yield step.value;
    const isRefused = answer && "approved" in answer && answer.approved && !isAllowed();
    if (isRefused) yield* say(`${NOT_ALLOWED} `);
    step = steps.next(isRefused ? { ...answer, approved: false } : answer);
  }
}

/** A script about one event. Where none is named, it takes the next on sale or the last that is over, or asks. */
export const aboutEvent = (
  right: RightOn<"event">,
  script: (scene: Scene, event: EventRow) => Steps,
  otherwise: "next" | "last" | "ask" = "next",
): Script =>
  function* (scene) {
    const selling = () =>
      eventsOf(scene).filter((event) => !isCancelled(event) && salesOf(scene.world, event.id).orders.length);
    const guesses = {
      next: () => selling().find((event) => !isOver(scene, event)),
      last: () => selling().findLast((event) => isOver(scene, event)),
      ask: () => undefined,
    };
    const event = namedEvent(scene) ?? (/\bevent #?\d/i.test(scene.turn.prompt) ? undefined : guesses[otherwise]());
    if (!event) yield* say("Which event do you mean? Open it, or give me its name.");
    else
      yield* asAllowed(
        () => may(scene.world, scene.user, right, event.id),
        () => script(scene, event),
      );
  };

/** A script about the page's brand, else about the first in which the user has that right. */
export const aboutBrand = (right: RightOn<"brand">, script: (scene: Scene, brand: BrandRow) => Steps): Script =>
  function* (scene) {
    const { world, user, turn } = scene;
    const wanted = turn.context?.brand_id ?? world.events.find(turn.context?.event_id ?? undefined)?.ownerId;
    const [brand] = world.brands.all(({ id }) => (!wanted || id === String(wanted)) && may(world, user, right, id));
    if (!brand) yield* say(NOT_ALLOWED);
    else
      yield* asAllowed(
        () => may(world, user, right, brand.id),
        () => script(scene, brand),
      );
  };

/** Without a page, it leads to the first that the reader may open. */
export const linkTo = ({ id, displayName }: EventRow, page = ""): string =>
  `[${displayName.replaceAll(/[[\]|]/g, " ")}](/event/${id}${page && `/${page}`})`;

export const tableOf = (head: string[], rows: unknown[][]): string =>
  [head, head.map(() => "---"), ...rows].map((cells) => `| ${cells.join(" | ")} |`).join("\n");
