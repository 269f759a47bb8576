import { beforeAll, describe, expect, it } from "vitest";
import { loadTexts } from "@/test/texts";
import { applyEventTemplate, type Translate } from "../templates/apply-template";
import { findEventTemplate } from "../templates/catalogue";
import { communityTemplateToWizardTemplate } from "../templates/community-templates";
import { interpretEventDescription, type InterpreterContext, type InterpreterState } from "./interpret";

let t: Translate;
beforeAll(async () => {
  t = (await loadTexts(["events"])).getFixedT("en-GB", "events");
});

const START: InterpreterState = { templateId: null, answers: {} };

/** Reads the messages in turn; gives the last reading, with its rows as "name price×quantity". */
function say([first = "", ...followUps]: string[], context: Partial<InterpreterContext> = {}) {
  const read = (state: InterpreterState, message: string) =>
    interpretEventDescription(state, message, { t, ...context });
  const result = followUps.reduce(({ state }, message) => read(state, message), read(START, first));
  const { templateId, answers, edits } = result.state;
  const template = findEventTemplate(templateId ?? "", context.communityTemplates);
  const applied = template && applyEventTemplate(template, answers, t, edits);
  const rows = applied ? [...applied.tickets, ...applied.tables, ...applied.addons] : [];
  return { ...result, rows: rows.map(({ name, price, quantity }) => `${name} ${price}×${quantity}`).join(", ") };
}

describe("a first description", () => {
  it("starts from a price that suits the currency, and takes a written one as it is", () => {
    const currency = { code: "JPY" };
    expect(say(["club night"], { currency }).state.answers.price).toBe("2000");
    expect(say(["club night, tickets ¥3,500"], { currency }).state.answers.price).toBe("3500");
  });

  it.each([
    [
      "A techno night for 400 people, tickets £15, early bird at £10 and a few VIP tables at £300",
      "clubNight",
      "Early bird 10×80, General admission 15×320, VIP table 300×10",
    ],
    [
      "Club night\n- Early bird £8\n- General admission £12\n- VIP £30\n- 330 capacity",
      "clubNight",
      "Early bird 8×60, General admission 12×240, VIP 30×30",
    ],
    ["pottery class, 12 places, 45 each", "workshop", "Workshop place 45×12"],
    ["Yoga retreat for 16, £350 per person including meals", "workshop", "Workshop place 350×16"],
    [
      "Tech conference 460 attendees $399 early bird $299 students $99",
      "conference",
      "Early bird 299×80, Standard 399×320, Student 99×60",
    ],
    ["gig for 500, £8 early bird £12 general admission", "concert", "Early bird 8×100, General admission 12×400"],
    [
      "conference for two hundred people, €300 each, with workshops but no livestream",
      "conference",
      "Early bird 240×40, Standard 300×160, Workshop 150×40",
    ],
    [
      "5k fun run for 800 runners, entry fee £10, t-shirts £12.50",
      "sportsEvent",
      "Participant 10×400, Spectator 4×400, T-shirt 12.5×100",
    ],
    ["Free film screening for 60 people", "filmScreening", "General admission 0×60"],
    [
      "charity ball, 200 guests at £100 a head, 30 tables at £1,500",
      "galaDinner",
      "Dinner seat 100×200, Table of 10 1500×30",
    ],
    [
      "concert for 2200 with 100 VIP tickets at £90",
      "concert",
      "Early bird 20×400, General admission 25×1600, VIP 90×100",
    ],
    ["Comedy night, 80 seats, 14 quid, backstage £40", "comedyNight", "General admission 14×72, Backstage 40×8"],
    ["meetup for 50 developers, we charge a 10 euro deposit", "community", "Place with deposit 10×50"],
  ])("%s", (message, templateId, rows) => {
    expect(say([message])).toMatchObject({ outcome: { kind: "selected", templateId }, rows, notUnderstood: [] });
  });

  it.each([
    [
      "Folk festival for 2000 people. Weekend pass £120, day pass £55, camping £30, kids go free",
      "Weekend pass 120×1391, Day ticket 55×348, Child 0×261, Camping pitch 30×200",
    ],
    ["Indie gig, 200 capacity, £12 advance and £15 on the door", "Advance 12×150, On the door 15×50"],
    ["Punk gig for 150, tickets are £8 in advance or £10 at the door", "Advance 8×113, At the door 10×37"],
    ["DJ night for 400 people: GA $25, VIP $60", "GA 25×360, VIP 60×40"],
    ["Techno party, 600 people, 15€ before midnight, 20€ after", "Before midnight 15×450, After midnight 20×150"],
    ["Club night for 300, free before 11pm, £10 after", "Before 11pm 0×225, After 11pm 10×75"],
    [
      "Orchestra concert, 900 seats. Stalls £45, circle £32, gallery £18",
      "Stalls 45×450, Circle 32×225, Gallery 18×225",
    ],
    ["Rock concert for 1000 people, standing £28, seated £35", "Standing 28×750, Seated 35×250"],
    ["Leadership workshop for 24 people, £180 per person, lunch included", "Workshop place 180×24"],
    ["Cookery class, 10 places at £75 (ingredients and lunch included)", "Workshop place 75×10"],
    [
      "Charity gala for 240 guests, individual seats £95, tables of 8 at £700",
      "Individual seats 95×240, Table of 8 700×15",
    ],
    [
      "Awards dinner, tables of 10 £1,200 and tables of 6 £780, seats at £130",
      "Dinner seat 130×100, Table of 10 1200×15, Table of 6 780×",
    ],
    ["Networking evening for 60 people, tickets £10", "General admission 10×60"],
    [
      "Football match, 800 capacity, adults £12, concessions £8, under 16s £3",
      "Adults 12×520, Concessions 8×80, Under 16s 3×200",
    ],
    ["Comedy night, 120 seats, £14 (£10 for students)", "General admission 14×102, Student 10×18"],
    ["Film screening for 90 people, members pay £6, non-members £9", "Non-members 9×68, Members 6×22"],
    [
      "Rave for 1000: tier 1 £15, tier 2 £20, tier 3 £25",
      "First release 15×250, Second release 20×500, Final release 25×250",
    ],
    [
      "Three-day music festival, 5000 people, 3-day pass $199, single day $89, parking $20",
      "3-day pass 199×4000, Day ticket 89×1000, Parking 20×100",
    ],
    [
      "Data summit, 400 delegates, regular €450, early bird €350, price includes lunch and drinks",
      "Early bird 350×80, Standard 450×320",
    ],
    ["Jazz gig, 80 cap, advance 10, on the door 14", "Advance 10×60, On the door 14×20"],
    [
      "Club night for 500, general admission £18, VIP tables for 6 at £400",
      "General admission 18×500, VIP table 400×10",
    ],
    ["Yoga retreat for 16, shared room £350, private room £500", "Shared room 350×12, Private room 500×4"],
    ["Gig for 200. Early bird: £8. Standard: £12", "Early bird 8×40, General admission 12×160"],
    ["Concert for 300, tickets £20, £25 on the night", "General admission 20×225, On the night 25×75"],
    [
      "A jazz night for 200 people in Bristol, £18 general and £30 VIP, with a drink add-on for £6",
      "General admission 18×180, VIP 30×20, Drink 6×",
    ],
    ["Pop-up cinema showing Jaws, 100 deckchairs at £15 and 20 sofas at £40", "Deckchairs 15×100, Sofa seat 40×20"],
    [
      "Drum and bass night, 350 capacity, first release £8, second release £12, final release £15",
      "First release 8×88, Second release 12×175, Final release 15×87",
    ],
  ])("puts the organiser's own tickets in the template's place: %s", (message, rows) => {
    expect(say([message])).toMatchObject({ rows, notUnderstood: [] });
  });

  it("seats a table as described, and shares a new capacity among the listed tickets", () => {
    const { answers, edits } = say(["Gala, £85 a seat or £700 for a table of eight"]).state;
    const gala = findEventTemplate("galaDinner");
    expect(gala && applyEventTemplate(gala, answers, t, edits).tables).toMatchObject([{ seats: 8, maxGuests: 8 }]);
    expect(say(["Gig for 200, £12 advance, £15 on the door", "make it 400 people"]).rows).toBe(
      "Advance 12×300, On the door 15×100",
    );
  });

  it.each([
    ["clubNight", "Early bird 10×80, General admission 15×320, VIP table 300×10"],
    ["workshop", "Workshop place 45×12, Meal 23×100"],
    ["conference", "Early bird 200×45, Standard 250×178, Day ticket 150×44, Student 175×33, Workshop 125×40"],
  ])("understands the gallery's own example for %s", (templateId, rows) => {
    const read = say([t(`wizard.assistant.examples.${templateId}.text`)]);
    expect(read).toMatchObject({ outcome: { templateId }, rows, notUnderstood: [] });
  });

  it("says what it could not use, in the organiser's spelling", () => {
    const read = say(["Jazz gig. Doors at 7pm, tickets are £22, budget £5000, we'll have Camping"]);
    expect(read.state.answers.price).toBe("22");
    expect(read.notUnderstood).toEqual(["Doors at 7pm", "budget £5000", "we'll have Camping"]);
    expect(say(["Jazz gig, tickets £10 to £25"]).notUnderstood).toEqual(["tickets £10 to £25"]);
  });

  it("asks for a template when nothing names one, unless the brand's own words do", () => {
    expect(say(["something for 50 people"])).toMatchObject({ outcome: { kind: "need_template" }, state: START });
    expect(say(["Low Tide again"], { brandKeywords: { clubNight: ["Low Tide"] } }).state.templateId).toBe("clubNight");
  });

  it("picks a community template by its title", () => {
    const tiers = [{ name: "Team", kind: "ticket" as const }];
    const shared = { id: "1", eventType: "communityEvent", title: "Pub quiz", summary: "", contributedBy: "", tiers };
    const communityTemplates = [communityTemplateToWizardTemplate({ ...shared, anchorTier: "Team" })];
    expect(say(["A pub quiz, 20 places, tickets £12"], { communityTemplates }).rows).toBe("Team 12×20");
  });
});

describe("a follow-up", () => {
  const GIG = "concert for 100 people, tickets £20";
  const UNCHANGED = "Early bird 16×20, General admission 20×80";

  it.each([
    [["make it 500 people"], "adjusted", "Early bird 16×100, General admission 20×400"],
    [["raise the price from £20 to £30"], "adjusted", "Early bird 24×20, General admission 30×80"],
    [["remove the early bird"], "edited", "General admission 20×100"],
    [["remove the early bird", "add early bird at 12"], "edited", "Early bird 12×20, General admission 20×80"],
    [["rename General to Standard"], "edited", "Early bird 16×20, Standard 20×80"],
    [['call general admission "Stalls and Circle"'], "edited", "Early bird 16×20, Stalls and Circle 20×80"],
    [["sell 50 early bird tickets at 15"], "edited", "Early bird 15×50, General admission 20×80"],
    [["change early bird from £16 to £14"], "edited", "Early bird 14×20, General admission 20×80"],
    [["make early bird free"], "edited", "Early bird 0×20, General admission 20×80"],
    [["add a VIP table at 300 and a booth at 100"], "adjusted", `${UNCHANGED}, VIP table 300×10, Booth 100×`],
    [["add VIP tables", "no VIP tables"], "adjusted", UNCHANGED],
    [["add Food and Drink"], "edited", `${UNCHANGED}, Food and Drink ×`],
    [["add 2 x Tier 2 tickets at 40"], "edited", `${UNCHANGED}, Tier 2 40×2`],
    [["add a weekend pass for £60"], "edited", `${UNCHANGED}, Weekend pass 60×`],
    [["add Circle at 30", "delete circle", "add circle"], "edited", `${UNCHANGED}, Circle 30×`],
    [["make it a comedy night instead"], "switched", "General admission 18×120"],
    [["thanks, that's perfect"], "confirm", UNCHANGED],
    [["I'm not happy"], "no_change", UNCHANGED],
    [["early bird at -20"], "no_change", UNCHANGED],
    [["raise the price by 10%"], "no_change", UNCHANGED],
    [["remove the add-ons"], "no_change", UNCHANGED],
    [["make the early bird £5 cheaper"], "no_change", UNCHANGED],
    [["I also want to sell posters for £8"], "edited", `${UNCHANGED}, Posters 8×`],
    [["rename general admission to GENERAL ADMISSION"], "no_change", UNCHANGED],
    [["don't start over"], "no_change", UNCHANGED],
    [["start over"], "reset", ""],
  ])("%j", (messages, kind, rows) => {
    expect(say([GIG, ...messages])).toMatchObject({ outcome: { kind }, rows });
  });

  it("suggests the structure that suits a new capacity", () => {
    expect(say([GIG, "capacity 1000"])).toMatchObject({
      outcome: { kind: "adjusted", changedQuestionIds: ["capacity"] },
      suggestedStrategyId: "releases",
    });
    expect(say([GIG, "price 40"]).suggestedStrategyId).toBeUndefined();
  });

  it("chooses an option by the label that the wizard shows", () => {
    const optionLabels = { concert: { releases: "Going up" } };
    expect(say([GIG, "going up please"], { optionLabels }).state.answers.strategy).toBe("releases");
    expect(say([GIG, "not going up"], { optionLabels }).state.answers.strategy).toBe("earlyBird");
  });

  it("starts over when its template is gone", () => {
    const { outcome, state } = interpretEventDescription({ templateId: "gone", answers: {} }, "hello", { t });
    expect([outcome.kind, state]).toEqual(["reset", START]);
  });
});
