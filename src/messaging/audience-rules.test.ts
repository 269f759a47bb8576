/*
 * Checks how a chosen group survives a change of channel, and which messages a group may get. The
 * rules keep no state, so the first test carries it by hand: what one call remembers is passed to
 * the next.
 */
import { expect, test } from "vitest";
import { audienceAfter, audienceOf, mayGoTo } from "./audience-rules";

test("a group comes back once its message fits it again, unless another was chosen meanwhile", () => {
  const fans = audienceOf("brand_fans_not_attending");
  const asText = audienceAfter({ channel: "sms", purpose: "marketing" }, fans, undefined);
  expect(asText).toEqual({ audience: audienceOf(""), remembered: fans });
  const email = { channel: "email", purpose: "marketing" } as const;
  expect(audienceAfter(email, asText.audience, asText.remembered)).toEqual({ audience: fans });
  const team = audienceOf("brand_team");
  expect(audienceAfter(email, team, asText.remembered).audience).toEqual(team);
  // Subscribers to texts don't fit an email, so the two groups swap places: the fans are the
  // audience again and the subscribers are remembered.
  const subscribers = audienceOf("brand_sms_subscribers");
  expect(audienceAfter(email, subscribers, asText.remembered)).toEqual({ audience: fans, remembered: subscribers });
});

test("people who left their checkout get only what they agreed to", () => {
  const left = audienceOf("event_abandoned_carts");
  expect(mayGoTo({ channel: "email", purpose: "marketing" }, left)).toBe(true);
  for (const channel of ["email", "sms"] as const) expect(mayGoTo({ channel, purpose: "service" }, left)).toBe(false);
});
