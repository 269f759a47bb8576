/*
 * Checks the sentences that flow-describe builds, word for word, and how variables in a message
 * are filled. The describe functions take the translator as an argument, so they run here without
 * rendering a component.
 */
import { expect, test } from "vitest";
import { loadTexts } from "@/test/texts";
import { describeOptions, describeTrigger, fillMessageVariables } from "./flow-describe";

/**
 * The expected sentences come from the loaded catalogue, so a change to its wording has to be made
 * here too.
 */
const texts = await loadTexts(["socialWorkflows"]);
const t = texts.getFixedT(null, "socialWorkflows");

// The second case goes past the three words shown: five words leave 5 - 3 = 2 for the "more" part.
test.each([
  ["comment_keyword", ["tickets", "vip"], "A fan comments TICKETS or VIP"],
  ["dm_keyword", ["a", "b", "c", "d", "e"], "A fan messages A, B or C and 2 more"],
  ["story_reply", [], "A fan replies to your story"],
] as const)("%s with %o reads as a sentence", (type, words, sentence) => {
  expect(describeTrigger(t, type, words)).toBe(sentence);
});

test.each([
  ["1", "Answers up to 1 person a day."],
  ["0", "No daily limit."],
  ["abc", "No daily limit."],
])("a daily limit of %s reads %s", (dailyCap, sentence) => {
  const options = { oncePerPerson: true, endsWithEvent: false, dailyCap };
  expect(describeOptions(t, options)).toBe(`Answers each person once. Keeps going until you turn it off. ${sentence}`);
});

test("a variable without a value, and one that nobody knows, stay as they are written", () => {
  const message = "Hi {first_name}, {date}, {price}: {link}";
  // As a plain replacement string "$&" would insert the matched text and give back {link}; it
  // comes through unchanged only because the replacement is a function.
  expect(fillMessageVariables(message, { first_name: "Emma", link: "$&" })).toBe("Hi Emma, {date}, {price}: $&");
});
