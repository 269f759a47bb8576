// Stands in for people's own page, until that exists: offers to answer, and whether they still come.
import { html } from "hono/html";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { addOutsidePage, readForm } from "../../outside/frame.ts";
import type { World } from "../../world.ts";
import { shiftOffers } from "../offers.ts";
import { nameRef, type PersonRef } from "../person-ref.ts";
import { personOf } from "../person.ts";
import { isHeld, placesOf, shiftPlaces } from "../shift-places.ts";
import { shifts } from "../shifts.ts";
import { acceptOffer, answerStillComing, declineOffer, shiftsPageOf, statusOfOffer } from "./staffing.ts";

function act(world: World, [what, id]: string[]): string {
  const [offer, place] = [shiftOffers(world).find(id), shiftPlaces(world).find(id)];
  try {
    if (what === "accept" && offer) acceptOffer(world, offer, { isAgeConfirmed: true });
    if (what === "decline" && offer) declineOffer(world, offer);
    if ((what === "yes" || what === "no") && place) answerStillComing(world, place, what);
    return "The team knows.";
  } catch (refusal) {
    if (refusal instanceof Refusal) return refusal.message;
    throw refusal;
  }
}

export function addMyShiftsPage(api: Api): void {
  const { app, world } = api;
  const about = "Accept shifts that were offered, and say whether somebody still comes.";
  const when = (shiftId: number) => {
    const { department, role, starts_at = "", ends_at = "" } = shifts(world).find(shiftId) ?? {};
    return `${[department, role].filter(Boolean).join(", ")}, ${starts_at.slice(0, 16)} to ${ends_at.slice(11, 16)}`;
  };

  addOutsidePage(api, { name: "my-shifts", title: "My shifts", about }, (c) => {
    const { person = "", said } = c.req.query();
    const [person_kind, id] = person.split(":");
    const ref = { person_kind, person_id: Number(id) } as PersonRef;
    if (!person) {
      const asked = [...shiftOffers(world).all(), ...shiftPlaces(world).all((place) => !!place.still_coming.asked_at)];
      const people = new Map(asked.map((each) => [nameRef(each), each]));
      return [...people.values()].map(
        (each) => html`<p class="card"><a href="${shiftsPageOf(each)}">${personOf(world, each)?.name}</a></p>`,
      );
    }
    const offers = shiftOffers(world).all((offer) => nameRef(offer) === person);
    return html`<h2>${personOf(world, ref)?.name}</h2>
      ${said && html`<p role="status" class="card">${said}</p>`}
      <form method="post">
        <input type="hidden" name="person" value="${person}" />
        ${offers.map((offer) => {
          const status = statusOfOffer(world, offer);
          return html`<p>${when(offer.shift_id)} (${status})</p>
            ${
              status === "offered" &&
              html`<div class="row">
                <button name="act" value="accept ${offer.id}">Accept</button>
                <button name="act" value="decline ${offer.id}" class="quiet">No thanks</button>
              </div>`
            }`;
        })}
        ${placesOf(world, ref)
          .filter(isHeld)
          .map(
            (place) =>
              html`<p>${when(place.shift_id)}</p>
                <div class="row">
                  <button name="act" value="yes ${place.id}">I'm coming</button>
                  <button name="act" value="no ${place.id}" class="quiet">I can't make it</button>
                </div>`,
          )}
      </form>`;
  });
  app.post("/_outside/my-shifts", async (c) => {
    const { person = "", act: asked = "" } = await readForm(c);
    return c.redirect(`${c.req.path}?${new URLSearchParams({ person, said: act(world, asked.split(" ")) })}`, 303);
  });
}
