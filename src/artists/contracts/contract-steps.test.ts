/*
 * Table tests for the pure rules of contracts: the organiser's next step, the stage that a server
 * status is read as, the details a draft still lacks, and the file name of a signed copy.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { Contract } from "../contracts";
import { contractFileName } from "../save-contract-html";
import { missingDetails, nextStepOf } from "./contract-steps";

/**
 * Fixed, so that the three days of patience are counted from a known moment: sent on 9 January is
 * one day ago, sent on 5 January is five.
 */
const NOW = Date.parse("2027-01-10T12:00:00Z");

test.each([
  ["draft", "", "", "send"],
  ["sent", "2027-01-09 12:00:00", "", undefined],
  ["sent", "2027-01-05 12:00:00", "", "remind"],
  ["sent", "2027-01-05 12:00:00", "2027-01-09 12:00:00", undefined],
  ["counterparty_signed", "2027-01-05 12:00:00", "", "countersign"],
  ["declined", "2027-01-05 12:00:00", "", "revise"],
  ["fully_signed", "2027-01-05 12:00:00", "", undefined],
])("a contract that is %s, sent %s and reminded of %s next needs: %s", (status, sentAt, remindedAt, next) =>
  expect(nextStepOf({ status, sentAt, remindedAt }, NOW)).toBe(next),
);

// The server's "signed_by_them" and "prepared" become stages that nextStepOf knows, while "voided"
// passes through as it is.
test.each([
  ["signed_by_them", "2027-01-05 12:00:00", "counterparty_signed"],
  ["prepared", null, "draft"],
  ["voided", "2027-01-05 12:00:00", "voided"],
])("a contract that the server calls %s, sent %s, is %s", (status, sentAt, stage) =>
  expect(parse(Contract, { id: 1, status, sent_at: sentAt })).toMatchObject({ status: stage }),
);

// "fee" is found twice but listed once, in order of first appearance, and "{else}" in single
// braces isn't a detail.
test("a draft asks for each detail once", () => {
  const clauses = [{ body: "{{fee}} by {{show_date}}, or {{fee}} later" }, { body: "Nothing {else}" }];
  expect(missingDetails(clauses)).toEqual(["fee", "show_date"]);
});

// Dropping "&" leaves both spaces around it, a title with nothing usable falls back to "contract",
// and 200 letters are cut to 120 before ".html" is added.
test.each([
  ["Größe & Ton: 2027/1", "Größe  Ton 20271.html"],
  ["§§ / §§", "contract.html"],
  ["a".repeat(200), `${"a".repeat(120)}.html`],
])("the signed copy of %s is saved as %s", (title, name) => expect(contractFileName(title)).toBe(name));
