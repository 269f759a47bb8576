/*
 * Checks what typed messages turn into by running whole conversations through the interpreter and
 * comparing the resulting rows as one line of text. The say helper folds the messages from left to
 * right, hands on the state between them and applies the template that comes out, so a table of
 * cases needs only messages and expected strings. The first group covers opening messages, whether
 * understood fully, partly or not at all. The second mostly starts from one fixed concert and
 * changes it. English texts are loaded once beforehand, because row names and gallery examples are
 * looked up in them.
 */
import { beforeAll, describe, expect, it } from "vitest";
import { loadTexts } from "@/test/texts";
import { applyEventTemplate, type Translate } from "../templates/apply-template";
import { findEventTemplate } from "../templates/catalogue";
import { communityTemplateToWizardTemplate } from "../templates/community-templates";
import { readFirstDescription } from "./first-description";
import { interpretEventDescription } from "./interpret";
import type { InterpreterContext, InterpreterState } from "./interpretation";

/**
 * Has no value until beforeAll has run, and the it.each tables are built before that. A table can
 * therefore hold keys or plain strings, but a call to t belongs inside a test body, as with the
 * gallery's examples below.
 */
let t: Translate;
beforeAll(async () => {
  t = (await loadTexts(["events"])).getFixedT("en-GB", "events");
});

/**
 * One object serves as the start of the conversations and as the expected state after a reset. A
 * reading has to return a new state instead of writing into this one, or the cases after it would
 * start from leftovers.
 */
const START: InterpreterState = { templateId: null, answers: {} };

/** Reads the messages in turn; gives the last reading, with its rows as "name price×quantity". */
function say([first = "", ...followUps]: string[], context: Partial<InterpreterContext> = {}, chosenId = "") {
  // Spreads the caller's context over t, so a test names only what it is about, such as a currency
  // or option labels, and every message read this way gets the same context.
  const read = (state: InterpreterState, message: string) =>
    interpretEventDescription(state, message, { t, ...context });
  const chosen = findEventTemplate(chosenId);
  // A chosen template skips the search for one and goes straight to the first reading. That path
  // passes t alone, so a currency or labels given in the context would reach the follow-ups but
  // not this first message.
  const start = chosen ? readFirstDescription(chosen, first, { t }) : read(START, first);
  // Only the state travels from one message to the next. The outcome, the unsaid guesses and the
  // clauses not understood are those of the last message, so a case with several messages says
  // nothing about how the earlier ones were reported. With no follow-ups the first reading itself
  // is the result.
  const result = followUps.reduce(({ state }, message) => read(state, message), start);
  const { templateId, answers, edits } = result.state;
  const template = findEventTemplate(templateId ?? "", context.communityTemplates);
  const applied = template && applyEventTemplate(template, answers, t, edits);
  // The order is fixed as tickets, tables, add-ons, and expected strings must follow it whatever
  // the order in the message. When no template is set, as after "start over", the list is empty
  // and the rows become an empty string.
  const rows = applied ? [...applied.tickets, ...applied.tables, ...applied.addons] : [];
  // An empty price or quantity leaves a gap beside the ×: "Camping 30×" has a price but no number,
  // and "General admission ×2100" has a number but no price yet. A free ticket reads "0×60", so
  // free and unpriced can be told apart.
  return { ...result, rows: rows.map(({ name, price, quantity }) => `${name} ${price}×${quantity}`).join(", ") };
}

describe("a first description", () => {
  it("starts from a price that suits the currency, and takes a written one as it is", () => {
    const currency = { code: "JPY" };
    // Without a price in the message the answer is the default for the currency code, 2000 for
    // yen. In the next message the written amount wins. Its comma has three digits behind it, so
    // it separates thousands and "3,500" becomes "3500".
    expect(say(["club night"], { currency }).state.answers.price).toBe("2000");
    expect(say(["club night, tickets ¥3,500"], { currency }).state.answers.price).toBe("3500");
  });

  // Here the template must be recognised and every clause used. With 400 people, ten VIP tables
  // leave 320 places, shared one to four as 64 early birds and 256 general tickets. Different ways
  // to write numbers are covered as well: 1.500, 1 200 and 1’500 are thousands, and 1’250.50 shows
  // as 1250.5 because amounts pass through Number. In "31/12/2026 for 200 people, tickets 12" the
  // price is the last 12, not one from the date.
  it.each([
    [
      "A techno night for 400 people, tickets £15, early bird at £10 and a few VIP tables at £300",
      "clubNight",
      "Early bird 10×64, General admission 15×256, VIP table 300×10",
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
      "Early bird 299×80, Standard 399×320, Students 99×60",
    ],
    ["gig for 500, £8 early bird £12 general admission", "concert", "Early bird 8×100, General admission 12×400"],
    [
      "conference for two hundred people, €300 each, with workshops but no livestream",
      "conference",
      "Standard 300×200, Workshop 150×40",
    ],
    ["5k fun run for 800 runners, entry fee £10, t-shirts £12.50", "sportsEvent", "Participant 10×800, T-shirts 12.5×"],
    ["Free film screening for 60 people", "filmScreening", "General admission 0×60"],
    ["charity ball, 200 guests at £100 a head, 30 tables at £1,500", "galaDinner", "Dinner seat 100×, Table 1500×30"],
    ["concert for 2200 with 100 VIP tickets at £90", "concert", "General admission ×2100, VIP 90×100"],
    ["concert for 1.500 people, tickets 1.250 kr", "concert", "General admission 1250×1500"],
    ["concert for 1500 people, tickets 1 200 kr", "concert", "General admission 1200×1500"],
    ["conference for 1’500 people, CHF 1’250.50", "conference", "Standard 1250.5×1500"],
    ["club night 31/12/2026 for 200 people, tickets 12", "clubNight", "General admission 12×200"],
    ["workshop 12/31 2pm for 20, $45", "workshop", "Workshop place 45×20"],
    ["Comedy night, £10 online, £12 on the door, 80 seats", "comedyNight", "Advance 10×60, On the door 12×20"],
    ["Comedy night, 80 seats, 14 quid, backstage £40", "comedyNight", "General admission 14×72, Backstage 40×8"],
  ])("%s", (message, templateId, rows) => {
    // toMatchObject ignores properties that aren't listed but compares arrays in full length, so
    // the empty notUnderstood demands that nothing was left over.
    expect(say([message])).toMatchObject({ outcome: { kind: "selected", templateId }, rows, notUnderstood: [] });
  });

  // Shares must add up to the written capacity in places, rounding included: 150 at three to one
  // gives 113 and the remaining 37. The panto's 64 adults, 8 kids and 2 families of four fill 80
  // seats, and 240 gala guests become 120 seats and 15 tables of 8. Numbers written per ticket are
  // kept, so 120 adults, 20 students and 30 children stay as they are. The add-ons in this table
  // carry no number.
  it.each([
    [
      "Folk festival for 2000 people. Weekend pass £120, day pass £55, camping £30, kids go free",
      "Weekend pass 120×1391, Day pass 55×348, Kids 0×261, Camping 30×",
    ],
    ["Indie gig, 200 capacity, £12 advance and £15 on the door", "Advance 12×150, On the door 15×50"],
    ["Punk gig for 150, tickets are £8 in advance or £10 at the door", "Advance 8×113, At the door 10×37"],
    ["DJ night for 400 people: GA $25, VIP $60", "GA 25×360, VIP 60×40"],
    ["Techno party, 600 people, 15€ before midnight, 20€ after", "General admission 20×450, Before midnight 15×150"],
    [
      "Orchestra concert, 900 seats. Stalls £45, circle £32, gallery £18",
      "Stalls 45×450, Circle 32×225, Gallery 18×225",
    ],
    ["Rock concert for 1000 people, standing £28, seated £35", "Standing 28×750, Seated 35×250"],
    ["Rock concert for 1 500 people, standing £28, seated £35", "Standing 28×1125, Seated 35×375"],
    ["Leadership workshop for 24 people, £180 per person, lunch included", "Workshop place 180×24"],
    ["Cookery class, 10 places at £75 (ingredients and lunch included)", "Workshop place 75×10"],
    [
      "Charity gala for 240 guests, individual seats £95, tables of 8 at £700",
      "Individual seats 95×120, Table of 8 700×15",
    ],
    [
      "Awards dinner, tables of 10 £1,200 and tables of 6 £780, seats at £130",
      "Dinner seat 130×50, Table of 10 1200×5, Table of 6 780×",
    ],
    ["Networking evening for 60 people, tickets £10", "General admission 10×60"],
    [
      "Football match, 800 capacity, adults £12, concessions £8, under 16s £3",
      "Adults 12×520, Concessions 8×80, Under 16s 3×200",
    ],
    ["Comedy night, 120 seats, £14 (£10 for students)", "General admission 14×102, Students 10×18"],
    [
      "Concert, 120 adults at £28, 20 students at £10, 30 children at £8",
      "Adults 28×120, Students 10×20, Children 8×30",
    ],
    ["Film screening for 90 people, members pay £6, non-members £9", "Non-members 9×68, Members 6×22"],
    ["Rave for 1000: tier 1 £15, tier 2 £20, tier 3 £25", "Tier 1 15×250, Tier 2 20×500, Tier 3 25×250"],
    [
      "Three-day music festival, 5000 people, 3-day pass $199, single day $89, parking $20",
      "3-day pass 199×4000, Single day 89×1000, Parking 20×",
    ],
    ["3 day music festival for 5000, day ticket £45, weekend £110", "Weekend 110×4000, Day ticket 45×1000"],
    [
      "Data summit, 400 delegates, regular €450, early bird €350, price includes lunch and drinks",
      "Early bird 350×80, Regular 450×320",
    ],
    ["Jazz gig, 80 cap, advance 10, on the door 14", "Advance 10×60, On the door 14×20"],
    [
      "Club night for 500, general admission £18, VIP tables for 6 at £400",
      "General admission 18×440, VIP table 400×10",
    ],
    ["Yoga retreat for 16, shared room £350, private room £500", "Shared room 350×12, Private room 500×4"],
    ["Gig for 200. Early bird: £8. Standard: £12", "Early bird 8×40, Standard 12×160"],
    ["Concert for 300, tickets £20, £25 on the night", "General admission 20×225, On the night 25×75"],
    [
      "A jazz night for 200 people in Bristol, £18 general and £30 VIP, with a drink add-on for £6",
      "General 18×180, VIP 30×20, Drink 6×",
    ],
    ["Pop-up cinema showing Jaws, 100 deckchairs at £15 and 20 sofas at £40", "Deckchairs 15×100, Sofas 40×20"],
    [
      "Charity dinner, 20 tables of 10, £65 per person or £600 for a table. Raffle tickets £5",
      "Dinner seat 65×, Table of 10 600×20, Raffle 5×",
    ],
    ["Village fete, 100 people, £2 entry kids free. Cream tea £5", "General admission 2×90, Kids 0×10, Cream tea 5×"],
    ["Choir concert, £8 (children free), 120 people", "General admission 8×108, Children 0×12"],
    ["Choir concert, 150 seats, 8 in advance, 10 on the door", "Advance 8×113, On the door 10×37"],
    [
      "Play at our theatre, 90 seats, £7 adults £5 children under 2s go free",
      "Adults 7×59, Children 5×9, Under 2s 0×22",
    ],
    ["Chess tournament 64 players €25 entry", "Participant 25×64"],
    ["Football tournament, 16 teams of 7, £80 per team", "Team of 7 80×16"],
    ["Conference, 200 people, £150 with lunch and coffee", "Standard 150×200"],
    ["Festival, 3 days, 4000 people, weekend £150, £60 day tickets", "Weekend 150×3200, Day tickets 60×800"],
    // A family takes four places, and a couple two.
    ["Panto, 80 seats, adults £10, kids £6, family £28", "Adults 10×64, Kids 6×8, Family 28×2"],
    ["Wine tasting, 24 people, €45 each or €80 for couples", "General admission 45×22, Couples 80×1"],
    [
      "Drum and bass night, 350 capacity, first release £8, second release £12, final release £15",
      "First release 8×88, Second release 12×175, Final release 15×87",
    ],
  ])("puts the organiser's own tickets in the template's place: %s", (message, rows) => {
    // The template isn't checked here, only the rows and that no clause is left, so a case can
    // pass with any template that yields these rows.
    expect(say([message])).toMatchObject({ rows, notUnderstood: [] });
  });

  // Where the kind of event isn't clear, the template is chosen by hand.
  it.each([
    [
      "Jazz gig, 300 people, tickets 15 euros, 10 for students, the band costs £500, hall hire £200",
      "concert",
      "General admission 15×300",
      "10 for students,the band costs £500,hall hire £200",
    ],
    [
      "Acoustic gig, 35 places, 10 quid with a drink, VIP upgrade £30",
      "concert",
      "General admission 10×35",
      "VIP upgrade £30",
    ],
    [
      "Two-day summit, 1,000 delegates, general $299, VIP $999, 20 sponsor booths at $5,000",
      "conference",
      "General 299×792, VIP 999×88, Sponsor booth 5000×20",
    ],
    [
      "Meetup for 50 developers, we charge a 10 euro deposit",
      "community",
      "Free place ×50",
      "we charge a 10 euro deposit",
    ],
    [
      "Club night for 300, free before 11pm, £10 after",
      "clubNight",
      "General admission ×300",
      "free before 11pm,£10 after",
    ],
    [
      "Riverside Half Marathon. Entry £35, club members £30. 800 places. Finisher T-shirt £12 extra.",
      "sportsEvent",
      "Participant 35×533, Club members 30×267, Finisher T-shirt 12×",
    ],
    [
      "Sunrise yoga class, $18 drop-in or $150 for a 10-class pass. 25 mats max.",
      "workshop",
      "Workshop place ×15, 10-class pass 150×5",
      "$18 drop-in,25 mats max",
    ],
    ["Wine tasting evening for 30, £45 a head including cheese.", "beerFestival", "General admission 45×30"],
    [
      "Charity gala dinner for 240 guests. Individual seats £85, tables of 10 for £800 (20 tables). Raffle tickets £5.",
      "galaDinner",
      "Individual seats 85×40, Table of 10 800×20, Raffle 5×",
    ],
    [
      "A murder mystery play. Adults £14, concessions £11, under 16s £7. Hall seats 120. Programmes £2",
      "chosen",
      "Adults 14×260, Concessions 11×40, Under 16s 7×100, Programmes 2×",
      "Hall seats 120",
    ],
    [
      "Sunset river cruise with a DJ, 150 capacity. Early bird £20 for the first 50, then £28. VIP upper deck £45, only 30.",
      "chosen",
      "Early bird 20×50, General admission 28×100",
      "VIP upper deck £45,only 30",
    ],
    ["Kids disco, £3.50 on the door, 90 children max", "chosen", "On the door 3.5×90"],
    [
      "Silent disco. 400 tickets at £18, 100 early birds at £14, group of 4 £60.",
      "clubNight",
      "Early birds 14×100, General admission 18×400, Group of 4 60×",
    ],
    [
      "A concert for 300 people, tickets £20, group ticket for four £70, groups of 10 £18 each",
      "concert",
      "General admission 20×272, Group ticket for 4 70×7",
      "groups of 10 £18 each",
    ],
    [
      "Charity tournament, 16 teams, £60 per team. Spectators £3, under 12s go free.",
      "sportsEvent",
      "Spectators 3×411, Under 12s 0×73, Team 60×16",
    ],
    [
      "Trail race: 10k £22, half marathon £32. Club runners get £2 off. 350 entrants.",
      "sportsEvent",
      "10k 22×233, Half marathon 32×117",
      "Club runners get £2 off",
    ],
    [
      "Wellness retreat: shared room €320, single room €450, 18 people. Deposit of €100 due at booking.",
      "workshop",
      "Shared room 320×14, Single room 450×4",
      "Deposit of €100 due at booking",
    ],
    [
      "Pottery workshop, 12 spaces, £22.50 per child, siblings half price.",
      "workshop",
      "Child 22.5×12",
      "siblings half price",
    ],
    [
      "Book launch, 60 people, tickets £5 redeemable against the book (£16.99)",
      "chosen",
      "General admission ×60",
      "tickets £5 redeemable against the book,£16.99",
    ],
    [
      "Summit in Toronto. Super early bird CAD 350 (first 40), regular CAD 600. Gala dinner CAD 95.",
      "conference",
      "Regular 600×260, Super early bird 350×40, Gala dinner 95×",
    ],
    [
      "Rave, 1,200 cap. 200 early birds @ £12, 600 @ £18, final 400 @ £24",
      "clubNight",
      "Early birds 12×200, General admission 18×600",
      "final 400 at £24",
    ],
    ["Charity dinner, 12 tables of 8, £480 a table", "galaDinner", "Table of 8 480×12"],
    [
      "Charity dinner, 12 tables of 8, £480 a table, 3 tables of 10, £600 a table",
      "galaDinner",
      "Dinner seat ×4, Table of 8 480×12",
      "3 tables of 10,£600 a table",
    ],
    [
      "Birthday dinner, only friends we invite, 3 course dinner £35 each, kids £15, 40 people",
      "galaDinner",
      "Dinner seat ×36, Kids 15×4",
      "only friends we invite,3 course dinner £35 each",
    ],
    [
      "Charity dinner for 100 people, adults £8, 5 and under eat free",
      "galaDinner",
      "Adults 8×100",
      "5 and under eat free",
    ],
    [
      "Music festival for 200, Friday, Saturday and Sunday tickets at £20 each, weekend £50",
      "festival",
      "Weekend 50×200",
      "Saturday and Sunday tickets at £20 each",
    ],
    [
      "Charity dinner for 80, seats £20, raffle tickets £1 or 6 for £5",
      "galaDinner",
      "Dinner seat 20×80, Raffle 1×",
      "6 for £5",
    ],
    ["Charity ball for 100, tickets £50, dinner £30", "galaDinner", "Dinner seat 50×100, Dinner 30×"],
    [
      "Open mic, £3 on the door or free if you perform",
      "comedyNight",
      "General admission ×120",
      "£3 on the door or free if you perform",
    ],
    [
      "Murder mystery dinner, 60 guests, £48 a head with three courses, or £30 just for the show.",
      "galaDinner",
      "Dinner seat 48×60",
      "or £30 just for the show",
    ],
    [
      "Lantern walk through the gardens. Lantern £7, hot chocolate £3",
      "chosen",
      "General admission ×400",
      "Lantern £7,hot chocolate £3",
    ],
    [
      "Concert for 400 people, £20 each for members, £25 for everyone else",
      "concert",
      "General admission 25×300, Members 20×100",
    ],
    [
      "Silent disco for 350 people. First 100 tickets £10, then £14. VIP with a drink £22.",
      "clubNight",
      "General admission 14×232, First 100 10×100, VIP with a drink 22×18",
    ],
    ["Concert for 300, tickets from £18", "concert", "General admission ×300", "tickets from £18"],
    ["Club night 31/12, £12, 200 people", "clubNight", "General admission 12×200", "Club night 31/12"],
    ["Club night 31.12, £12, 200 people", "clubNight", "General admission 12×200", "Club night 31.12"],
    [
      "Food festival weekend 17 and 18 April, 300 people",
      "foodFestival",
      "Early bird 9.5×50, General admission 12×200, Day ticket 7×50",
    ],
    ["Bread class Friday 22 and Saturday 23 January, £65, 12 people", "workshop", "Workshop place 65×12"],
    ["Festival day 17, 18 and 19 April, £20", "festival", "Festival pass 20×3000"],
    [
      "Food festival with 3 tastings, 20 each, £15",
      "foodFestival",
      "General admission 15×1500",
      "with 3 tastings,20 each",
    ],
    [
      "Gala dinner for 120 guests, £85 per person at tables of 10",
      "galaDinner",
      "Dinner seat ×120",
      "£85 per person at tables of 10",
    ],
    [
      "Gala dinner for 120 guests, 12 tables of 10 at £85 per person",
      "galaDinner",
      "Dinner seat ×120",
      "12 tables of 10 at £85 per person",
    ],
    [
      "Gala dinner for 120 guests, £85 a seat, £800 per table (10 seats)",
      "galaDinner",
      "Dinner seat 85×120",
      "£800 per table (10 seats)",
    ],
    [
      "Club night 2-for-1 before 11, £10 after, 300 capacity",
      "clubNight",
      "General admission 10×300",
      "Club night 2-for-1 before 11",
    ],
    ["Yoga class Tuesday 7, 12 places, 15 each", "workshop", "Workshop place 15×12"],
    ["Comedy evening at 8, 60 people", "comedyNight", "General admission 18×60", "Comedy evening at 8"],
    [
      "Pottery course, adults 18 and over, 40 each, 12 places",
      "workshop",
      "Workshop place 40×12",
      "adults 18 and over",
    ],
    ["Quiz, £5 each, 100 people, max 8 per team", "community", "General admission 5×100", "max 8 per team"],
    ["Quiz, £9 a team, 15 teams, 4 people max per team", "community", "Team 9×15", "4 people max per team"],
    ["Jazz gig, £7, 130 capacity 18+", "concert", "General admission 7×130", "18+"],
    ["Weekend retreat, 10 people, £320 full board", "workshop", "Workshop place ×10", "£320 full board"],
    ["Workshop, £5, max 2 guests per member, 50 seats", "workshop", "Workshop place 5×50", "max 2 guests per member"],
    ["Quiz, £20 per team (max 6), 14 teams", "community", "Free place ×80", "£20 per team (max 6),14 teams"],
    ["Course, £60, minimum 6 people, maximum 12", "workshop", "Workshop place 60×12", "minimum 6 people"],
    ["Art class for 6 year olds, £10", "workshop", "Workshop place 10×20", "Art class for 6 year olds"],
    ["Class, £10, 30 people, maximum 6 per booking", "workshop", "Workshop place 10×30", "maximum 6 per booking"],
    ["Ceramics course, $240, 10 students", "workshop", "Workshop place 240×10"],
    [
      "Knitting class, £5 per session, 10 sessions, 12 people",
      "workshop",
      "Workshop place ×12",
      "£5 per session,10 sessions",
    ],
    [
      "Film night, £12, 100 people, 20 seats for members",
      "filmScreening",
      "General admission 12×100",
      "20 seats for members",
    ],
    [
      "Festival, single day $79, weekend $199, 5,000 per day",
      "festival",
      "Weekend 199×2400, Single day 79×600",
      "5,000 per day",
    ],
    ["Children's film screening, 90 people, £5", "filmScreening", "General admission 5×90"],
    [
      "choir concert 8 pounds children free 100 people",
      "concert",
      "General admission ×400",
      "choir concert 8 pounds children free 100 people",
    ],
    ["Class, 4 evenings at £20, 12 places", "workshop", "Workshop place ×12", "4 evenings at £20"],
    ["Comedy night, £8/10, 200 people", "comedyNight", "General admission ×200", "£8/10"],
    [
      "Concert, family ticket (2 adults + 2 kids) £30, adults £10, 200 seats",
      "concert",
      "Adults 10×200",
      "family ticket (2 adults + 2 kids) £30",
    ],
    [
      "Concert, family ticket £30 for two adults and up to three children, adults £10, 200 seats",
      "concert",
      "Adults 10×200",
      "family ticket £30 for 2 adults and up to 3 children",
    ],
    [
      "Half marathon £32, 10k £22, 5 miles £12, 400 runners",
      "sportsEvent",
      "Participant 32×200, 10k 22×100, 5 miles 12×100",
    ],
    [
      "Festival 3 days £150 weekend pass, 4000 people",
      "festival",
      "Festival pass ×4000",
      "Festival 3 days £150 weekend pass",
    ],
    ["Marathon and 10k: £60, £25. 300 runners", "sportsEvent", "Participant ×300", "Marathon and 10k: £60,£25"],
    ["Club dinner, £45 each or £420 for a table of 10, max 180", "galaDinner", "Dinner seat 45×90, Table of 10 420×9"],
    [
      "I'd like to set up a gala dinner for 80 people. Tickets are £45 and include a starter. Drinks reception 6.30pm",
      "galaDinner",
      "Dinner seat 45×80",
      "Drinks reception 6.30pm",
    ],
    ["Film night, 100 seats at £15, members save £3", "filmScreening", "General admission 15×100", "members save £3"],
    [
      "Dinner for 80, tables of 8, £480 per table or £65 per person",
      "galaDinner",
      "Dinner seat 65×40, Table of 8 480×5",
    ],
    [
      "Dance workshop £15 members £20 non-members 25 places",
      "workshop",
      "Workshop place ×20",
      "Dance workshop £15 members £20 non-members 25 places",
    ],
    ["Disco, $20 cover, ladies free, cap 350", "clubNight", "General admission 20×263, Ladies 0×87"],
    [
      "Golf club dinner 120 people £45 members £55 guests",
      "galaDinner",
      "Dinner seat ×100",
      "Golf club dinner 120 people £45 members £55 guests",
    ],
    [
      "Race: sprint £45, olympic £65, relay team £90, 350 entrants",
      "sportsEvent",
      "Participant ×233, Relay team 90×117",
      "sprint £45,olympic £65",
    ],
    ["Community car boot sale, cars £8, vans £12", "community", "Free place ×80", "cars £8,vans £12"],
    ["Valentine's dinner for two £90", "galaDinner", "Dinner seat ×100", "Valentine's dinner for 2 £90"],
  ])(
    "sells nothing at a price, in a number or under a name that wasn't meant: %s",
    (message, kind, rows, unread = "") => {
      // Each message is first read without help, because whether it names a kind of event is part
      // of what the case states. The last column may be missing, and then nothing may be left
      // over.
      const read = say([message]);
      // "chosen" is no template id. It marks messages from which no template can be told, so the
      // outcome has to ask for one; in the other cases the column is the expected id.
      expect(read.outcome).toMatchObject(kind === "chosen" ? { kind: "need_template" } : { templateId: kind });
      // Messages that name no template are read a second time as if the organiser had picked the
      // concert, which is why a river cruise and a kids disco are listed with the concert's rows
      // and numbers.
      const chosen = kind === "chosen" ? say([message], {}, "concert") : read;
      // Leftover clauses are joined with commas, so "£20 per team (max 6),14 teams" stands for two
      // of them. The rows show that a doubtful figure isn't half used: "tickets from £18" leaves
      // the price empty, and "£85 per person at tables of 10" makes neither a seat price nor a
      // table. Where figures are clear they still have to fit: a maximum of 180 gives 90 seats and
      // 9 tables of 10. Comparing both as one pair shows rows and leftovers together when a case
      // fails.
      expect([chosen.rows, chosen.notUnderstood.join()]).toEqual([rows, unread]);
    },
  );

  // daysIn takes the last day minus the first plus one: "July 16 to Sunday July 18" is 18 - 16 + 1
  // = 3. Of "10/16" only the part before the slash counts, which makes one day. "weekend of 12
  // June" would come to one as well, but the word weekend lifts it to two. "from" and "sale" stop
  // the count, so the start of ticket sales leaves the festival at its two days.
  it.each([
    ["on Saturday October 16, 11 to 5", "1"],
    ["10/16", "1"],
    ["Friday July 16 to Sunday July 18", "3"],
    ["weekend 16-18 July", "3"],
    ["weekend of 12 June", "2"],
    ["July 16, 17 and 18", "2"],
    ["tickets on sale from October 1", "2"],
  ])("a festival lasts as long as its dates say, else two days: %s", (dates, days) => {
    // The dates are put between commas and followed by a price, so each case also checks that
    // splitting the message leaves the date readable and that £5 isn't taken for a day.
    expect(say([`Music festival, ${dates}, £5`]).state.answers.days).toBe(days);
  });

  it("tells what it had to guess", () => {
    // toEqual fixes all four parts at once. No number of people is written, so the capacity is a
    // guess, and the student ticket is asked for without a price, so it is listed by name. The
    // £200 belongs to the main ticket, which therefore isn't listed.
    expect(say(["Conference, tickets £200, with student tickets"]).unsaid).toEqual({
      capacity: true,
      days: false,
      quantities: false,
      prices: ["Student"],
    });
    // The total of 100 is written, but how it divides between advance and door is not, so the
    // capacity counts as said and the quantities as guessed.
    expect(say(["Gig for 100, £10 advance, £12 on the door"]).unsaid).toMatchObject({
      capacity: false,
      quantities: true,
    });
    const isLengthGuessed = (message: string) => say([message]).unsaid?.days;
    // A span of weekdays without a number gives daysIn no date to count, so "fri to sun" leaves
    // the length a guess, just as a message without any day does.
    expect(["Music festival, £20", "Yoga retreat fri to sun, £90"].map(isLengthGuessed)).toEqual([true, true]);
    // "3 July" is a single date and gives one day, so the festival's length counts as said. The
    // gig doesn't report its length as a guess either.
    expect(["Jazz gig friday, £9", "Festival 3 July, £20"].map(isLengthGuessed)).toEqual([false, false]);
    // The key is the option's value and the text its label, so this length is recognised by the
    // words that the wizard shows for "3".
    const optionLabels = { festival: { "3": "Three days" } };
    expect(say(["Festival, three days, £20"], { optionLabels }).unsaid?.days).toBe(false);
  });

  it("sells no table for what one of its seats costs, in a later message either", () => {
    const gala = "Gala dinner for 100 people";
    // In such a clause readFigures finds a price for one person and ten seats at a table, and
    // marks it unclear: £85 is neither the price of the table nor certain to be that of a seat.
    // Both word orders are tried, since the price may stand before or after the table.
    expect(say([gala, "£85 per person at tables of 10"]).outcome.kind).toBe("no_change");
    expect(say([gala, "tables of 10 at £85 per person"]).outcome.kind).toBe("no_change");
  });

  it("changes a ticket that is named in the plural", () => {
    // The row is called "Participant" and the message says "participants". The 10k in the first
    // message is a distance, so it must not turn up as a number of places or as a price.
    expect(say(["10k run for 400 runners, £22", "make participants £25"]).rows).toBe("Participant 25×400");
    // Here the number goes to the team ticket, whose price of £9 stays as it was.
    expect(say(["Quiz, £9 a team, 15 teams", "make it 20 teams"]).rows).toBe("Team 9×20");
  });

  it("gives nobody the price of another distance, or of an extra", () => {
    // Only part of the row string is compared, as the conference may list other tickets before
    // these. What matters is that £33 reaches the workshop while Standard keeps its 250.
    expect(say(["Conference for 200", "workshop £33"]).rows).toContain("Standard 250×160, Workshop 33×40");
    // Two distances are priced but the run has one participant ticket. It takes the £12, the
    // spectator keeps £5, and the £15 is handed back instead of overwriting either of them.
    const { rows, notUnderstood } = say(["Fun run, 300 runners", "5k £12, 10k £15"]);
    expect([rows, notUnderstood]).toEqual(["Participant 12×150, Spectator 5×150", ["10k £15"]]);
  });

  it("lets both people of a couple in", () => {
    // The word alone is enough: readFigures gives "couples" two seats without a digit in the text.
    // The addition keeps them as a string, and they are what makes one such ticket count as two
    // places when the capacity is shared.
    expect(say(["Jazz gig, 20 people, £45, couples £80"]).state.edits?.additions).toMatchObject([{ seats: "2" }]);
  });

  it("seats a table as described, and shares a new capacity among the listed tickets", () => {
    // "eight" has to become a digit before the table's size can be read. The size is then a string
    // in the edits and a number in the applied table.
    const { answers, edits } = say(["Gala, £85 a seat or £700 for a table of eight"]).state;
    const gala = findEventTemplate("galaDinner");
    // If the gala template weren't found, the expression would be undefined and the comparison
    // would fail, so the guard only satisfies the type.
    expect(gala && applyEventTemplate(gala, answers, t, edits).tables).toMatchObject([{ seats: 8, maxGuests: 8 }]);
    // The tickets of the first message share 200 as 150 and 50. Doubling the capacity has to keep
    // that three to one ratio, giving 300 and 100, rather than putting the extra 200 places on one
    // ticket.
    expect(say(["Gig for 200, £12 advance, £15 on the door", "make it 400 people"]).rows).toBe(
      "Advance 12×300, On the door 15×100",
    );
  });

  // These messages are translated texts, so rewording an example in the English file can change
  // the rows expected here. The keys are completed in the test body, once the texts have been
  // loaded.
  it.each([
    ["clubNight", "Early bird 10×64, General admission 15×256, VIP table 300×10"],
    ["workshop", "Workshop place 45×12, Meal 23×12"],
    ["conference", "Standard 250×255, Student 175×45, Workshop 125×40"],
  ])("understands the gallery's own example for %s", (templateId, rows) => {
    const read = say([t(`wizard.assistant.examples.${templateId}.text`)]);
    expect(read).toMatchObject({ outcome: { templateId }, rows, notUnderstood: [] });
  });

  it("says what it could not use, in the organiser's spelling", () => {
    // Four clauses carry very different figures: a time, a ticket price, a budget and none at all.
    // Only the £22 stands beside the word tickets and may become the price.
    const read = say(["Jazz gig. Doors at 7pm, tickets are £22, budget £5000, we'll have Camping"]);
    expect(read.state.answers.price).toBe("22");
    // The pieces come back in the order of the message and with its capitals, although matching is
    // done on normalised text.
    expect(read.notUnderstood).toEqual(["Doors at 7pm", "budget £5000", "we'll have Camping"]);
    // A range has no single price. Once £10 is taken, the 25 remains as a number without a
    // meaning, which makes the clause unclear, and the whole of it is reported.
    expect(say(["Jazz gig, tickets £10 to £25"]).notUnderstood).toEqual(["tickets £10 to £25"]);
    // A time written with a dot looks like an amount, so "7.30" is tried next to a real price of
    // £18, which has to stay.
    expect(say(["Jazz gig, 80 people, £18, doors 7.30"])).toMatchObject({
      rows: "General admission 18×80",
      notUnderstood: ["doors 7.30"],
    });
    // The pattern matches "1" and "12", the two days of the month in the message. Either would be
    // a date mistaken for a price, the second one all the more easily since "tickets" stands right
    // before it.
    expect(say(["Jazz gig on March 12, tickets from February 1, 80 people"]).state.answers.price).not.toMatch(/^12?$/);
    // The deadline is cut off behind the price, so both prices can be used and only the part that
    // no setting covers is handed back.
    expect(say(["Jazz gig, early bird £12 until Friday, then £18"]).notUnderstood).toEqual(["until Friday"]);
    // Places are counted in teams here. The 6 is the size of a team and the 30 its price, so
    // neither may end up as the capacity.
    expect(say(["Charity quiz, teams of up to 6, £30 per team, 20 teams"]).state.answers.capacity).toBe("20");
    expect(say(["Free workshop, 12 places with a waiting list"]).notUnderstood).toEqual(["with a waiting list"]);
    // "2 for 1" has two numbers and no currency. It must neither replace the £10 nor sell two of
    // anything, so the rows stay and the offer is reported.
    const offer = say(["Comedy night, 80 people, £10, 2 for 1 on Thursdays"]);
    expect([offer.rows, offer.notUnderstood]).toEqual(["General admission 10×80", ["2 for 1 on Thursdays"]]);
    // These clauses have no digit and would pass for prose, but they say who may come or what is
    // asked for, so they are worth reporting. The guest list below is the same case in a message
    // that is otherwise free of charge.
    expect(say(["Choir concert, invitation only, £8, 60 seats. Donations welcome"]).notUnderstood).toEqual([
      "invitation only",
      "Donations welcome",
    ]);
    expect(say(["Free community party, guest list only, 50 people"]).notUnderstood).toEqual(["guest list only"]);
  });

  it("asks for a template when nothing names one, unless the brand's own words do", () => {
    // A number of people alone names no kind of event, so the state stays at its start and the 50
    // isn't stored in it.
    expect(say(["something for 50 people"])).toMatchObject({ outcome: { kind: "need_template" }, state: START });
    // "Low Tide again" contains no word for an event. The phrase given for the brand is the only
    // thing that can lead to the club night.
    expect(say(["Low Tide again"], { brandKeywords: { clubNight: ["Low Tide"] } }).state.templateId).toBe("clubNight");
  });

  it("picks a community template by its title", () => {
    // The const assertion keeps "ticket" as a literal type; as a plain string it would be too wide
    // for a tier's kind.
    const tiers = [{ name: "Team", kind: "ticket" as const }];
    const shared = { id: "1", eventType: "communityEvent", title: "Pub quiz", summary: "", contributedBy: "", tiers };
    // The title "Pub quiz" has to win over the general quiz words in the message. The expected row
    // then has the tier's name, with both the ticket price and the 20 places applied to it.
    const communityTemplates = [communityTemplateToWizardTemplate({ ...shared, anchorTier: "Team" })];
    expect(say(["A pub quiz, 20 places, tickets £12"], { communityTemplates }).rows).toBe("Team 12×20");
  });
});

describe("a follow-up", () => {
  // The starting point for the cases below. The early bird costs four fifths of the £20 and gets a
  // fifth of the 100 places, which gives 16×20 and leaves 80 at the full price.
  const GIG = "concert for 100 people, tickets £20, with an early bird";
  const UNCHANGED = "Early bird 16×20, General admission 20×80";

  // Each case holds its follow-ups, the outcome of the last one and the final rows. Derived
  // figures move along: at £30 the early bird costs 24, and 20 kids tickets leave 80 places,
  // shared as 16 and 64. Rows that were removed come back under their name, Circle even with its
  // old price of 30. The "no_change" cases are figures that would be easy to misread, such as the
  // price of two tickets together, an age, a date, a percentage or a limit per person.
  it.each([
    [["make it 500 people"], "adjusted", "Early bird 16×100, General admission 20×400"],
    [["raise the price from £20 to £30"], "adjusted", "Early bird 24×20, General admission 30×80"],
    [["remove the early bird"], "edited", "General admission 20×100"],
    [["remove the early bird", "add early bird at 12"], "edited", "Early bird 12×20, General admission 20×80"],
    [["rename General to Standard"], "edited", "Early bird 16×20, Standard 20×80"],
    [['call general admission "Stalls and Circle"'], "edited", "Early bird 16×20, Stalls and Circle 20×80"],
    [["sell 50 early bird tickets at 15"], "edited", "Early bird 15×50, General admission 20×50"],
    [["change early bird from £16 to £14"], "edited", "Early bird 14×20, General admission 20×80"],
    [["make early bird free"], "edited", "Early bird 0×20, General admission 20×80"],
    [
      ["add a VIP table at 300 and a booth at 100"],
      "adjusted",
      "Early bird 16×10, General admission 20×42, VIP table 300×6, Booth 100×",
    ],
    [['add another ticket called "Front row" at £40'], "edited", `${UNCHANGED}, Front row 40×`],
    [["20 kids tickets at £4"], "edited", "Early bird 16×16, General admission 20×64, Kids 4×20"],
    [["some seats upstairs", "all standing"], "adjusted", UNCHANGED],
    [["add VIP tables", "no VIP tables"], "adjusted", UNCHANGED],
    [["remove early bird", "early bird £12"], "edited", "Early bird 12×20, General admission 20×80"],
    [["add Food and Drink"], "edited", `${UNCHANGED}, Food and Drink ×`],
    [["add 2 x Tier 2 tickets at 40"], "edited", "Early bird 16×20, General admission 20×78, Tier 2 40×2"],
    [["add a weekend pass for £60"], "edited", `${UNCHANGED}, Weekend pass 60×`],
    [
      ["add a press pass for free and a sofa for £50"],
      "edited",
      "Early bird 16×20, General admission 20×80, Press pass 0×, Sofa 50×",
    ],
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
    [["add a waiting list"], "no_change", UNCHANGED],
    [["add 10 more places"], "no_change", UNCHANGED],
    [["family ticket £18 for 2 adults and 2 kids"], "no_change", UNCHANGED],
    [["max 4 tickets per person"], "no_change", UNCHANGED],
    [["early bird until 1 February"], "no_change", UNCHANGED],
    [["early bird ends February 1 2027"], "no_change", UNCHANGED],
    [["tickets on sale from 12 March at 6:30"], "no_change", UNCHANGED],
    [["early bird until 1/2"], "no_change", UNCHANGED],
    [["doors at 7"], "no_change", UNCHANGED],
    [["the concert is at 8"], "no_change", UNCHANGED],
    [["it's for 18 and over"], "no_change", UNCHANGED],
    [["20 seats are reserved for members"], "no_change", UNCHANGED],
    [["2 for £30"], "no_change", UNCHANGED],
    [["2 tickets for £35"], "no_change", UNCHANGED],
    [["we pay the band £500"], "no_change", UNCHANGED],
    [["VIP with meet and greet £80"], "no_change", UNCHANGED],
    [["add VIP tickets, £60 each"], "adjusted", "Early bird 16×18, General admission 20×73, VIP 60×9"],
    [["children under 12 are free"], "edited", `${UNCHANGED}, Children under 12 0×`],
    [["VIP for 20 people"], "adjusted", "Early bird 16×16, General admission 20×64, VIP 40×20"],
    [["early bird for the first 50"], "edited", "Early bird 16×50, General admission 20×50"],
    [["first 50 tickets £10"], "edited", "Early bird 16×10, General admission 20×40, First 50 10×50"],
    [["early bird £14 until 31 Jan"], "edited", "Early bird 14×20, General admission 20×80"],
    [["up to 200 people at £20 per person"], "adjusted", "Early bird 16×40, General admission 20×160"],
    [["kids are free"], "edited", `${UNCHANGED}, Kids 0×`],
    [["kids £4", "kids under 3 free"], "edited", `${UNCHANGED}, Kids 4×, Kids under 3 0×`],
    [["kids under 6 free", "kids under 6 £3"], "edited", `${UNCHANGED}, Kids under 6 3×`],
    [["kids £4", "kids 5 and under are free"], "edited", `${UNCHANGED}, Kids 4×, Kids 5 and under 0×`],
    [["start over"], "reset", ""],
  ])("%j", (messages, kind, rows) => {
    // The title is the list of messages as JSON, since a case may have several. An outcome of
    // "edited" says that rows changed and no question did; when both change, "adjusted" is
    // reported.
    expect(say([GIG, ...messages])).toMatchObject({ outcome: { kind }, rows });
  });

  it("sells the places of a free event once it has a price, and gives them away again", () => {
    // The template gives these places away under a name for free places. A price turns the row
    // into a general admission ticket, so the name changes together with the amount while the 50
    // places stay.
    const meetup = "free meetup for 50 people";
    expect(say([meetup, "tickets £8"]).rows).toBe("General admission 8×50");
    // A free ticket for kids must not undo the £8: here "free" belongs to the row it names, unlike
    // in the next message, where it is said of the event.
    expect(say([meetup, "tickets £8", "kids under 6 free"]).rows).toBe("General admission 8×50, Kids under 6 0×");
    // The price goes back to 0 but the name stays, because the row has been given one of its own
    // by then.
    expect(say([meetup, "tickets £8", "make it free"]).rows).toBe("General admission 0×50");
  });

  it("lets nobody in for a donation", () => {
    // Compared in full, so the addition may hold neither seats nor a quantity. A donation with
    // seats would take places away from the tickets.
    const donation = { kind: "addons", name: "Donation", price: "5" };
    expect(say([GIG, "add a donation of £5"]).state.edits?.additions).toEqual([donation]);
  });

  it("suggests the structure that suits a new capacity", () => {
    // Answering the capacity doesn't switch the structure by itself: the changed questions name
    // only the capacity, and the better suited option is merely offered beside it.
    expect(say([GIG, "capacity 1000"])).toMatchObject({
      outcome: { kind: "adjusted", changedQuestionIds: ["capacity"] },
      suggestedStrategyId: "releases",
    });
    // A price leaves the capacity as it was, and a follow-up looks for a better structure only
    // when that number differs from before.
    expect(say([GIG, "price 40"]).suggestedStrategyId).toBeUndefined();
  });

  it("chooses an option by the label that the wizard shows", () => {
    // The label is made up and resembles no built-in keyword, so a match can only come from the
    // labels passed in. With a negation in front the same words must leave the early bird
    // structure in place.
    const optionLabels = { concert: { releases: "Going up" } };
    expect(say([GIG, "going up please"], { optionLabels }).state.answers.strategy).toBe("releases");
    expect(say([GIG, "not going up"], { optionLabels }).state.answers.strategy).toBe("earlyBird");
  });

  it("starts over when its template is gone", () => {
    // Calls the interpreter directly, because say always begins with the empty state or a template
    // that exists. A stored id can point to a template that is no longer found; the reading then
    // drops the state instead of failing, and the message itself isn't used for a new start.
    const { outcome, state } = interpretEventDescription({ templateId: "gone", answers: {} }, "hello", { t });
    expect([outcome.kind, state]).toEqual(["reset", START]);
  });
});
