/*
 * Builds a fixed list of ready-made forms. Each question comes from ask, small helpers supply the
 * settings that recur, and starter wraps the questions in a form and derives its routing from
 * their names. All of it is built once, when the module loads, and the same EMAIL object sits in
 * all six forms, so code that changes a question in place changes it in the others too.
 */
import type { FormRow, Question } from "./records.ts";

/**
 * Choices are plain labels here; ask turns them into the name and value pairs that a question
 * holds as options.
 */
type More = Partial<Omit<Question, "options">> & { choices?: string[] };

/**
 * Whatever is in more is spread last and replaces a default whole: settings given by a caller are
 * not merged with the empty ones. A choice's value is its label in lower case, with each run of
 * other characters than letters, digits and underscores made one underscore, so "Bar & Gate" would
 * give "bar_gate". Without choices the question has no options key.
 */
const ask = (name: string, label: string, type = "text", { choices, ...more }: More = {}): Question => ({
  name,
  label,
  type,
  settings: {},
  ...(choices && {
    options: choices.map((each) => ({ name: each, value: each.toLowerCase().replaceAll(/\W+/g, "_") })),
  }),
  ...more,
});

const required = true;
const EMAIL = ask("email", "Email", "email", { required, disabled: true });
const PHONE = ask("phone", "Phone", "text", { settings: { prefill: "phone" } });
const yourName = (name: string) => ask(name, "Your name", "text", { required, settings: { prefill: "full_name" } });
/**
 * The value to compare with is the choice's stored value and not its label, hence "driving" for
 * "Driving". The result is a piece of settings, which can be spread beside others such as min and
 * max.
 */
const onlyIf = (field: string, value: string) => ({ rules: [{ field, operator: "is", value }] });
const repeat = (max: number, addLabel: string, ...fields: Question[]): More => ({
  settings: { repeat: { max, addLabel } },
  fields,
});

/** The questions are named after the workspace's details that they give. */
function starter(key: string, title: string, subtitle: string, destination: string | null, fields: Question[]) {
  // Maps each name to itself, as in { full_name: "full_name", email: "email" }. Only the outer
  // questions count: "referees" gets an entry, but "referee_name" inside it does not. Renaming a
  // question therefore also renames the detail that it gives.
  const details = Object.fromEntries(fields.map(({ name }) => [name, name]));
  const routing: FormRow["routing"] = destination ? { destination, details } : null;
  const thanks = "Thank you. We have your answers.";
  return { key, title, subtitle, description: "", confirmation_message: thanks, fields, routing, allow_edits: true };
}

export const STARTERS = [
  starter("volunteer", "Volunteer application", "Join the team behind the event", "volunteer", [
    yourName("full_name"),
    EMAIL,
    PHONE,
    ask("role", "Where would you like to help?", "radio", {
      required,
      choices: ["Gate", "Bar", "Stewarding", "Driving"],
    }),
    ask("licence", "Years with a driving licence", "number", {
      required,
      settings: { min: 0, max: 70, ...onlyIf("role", "driving") },
    }),
    ask("tshirt_size", "T-shirt size", "select", { choices: ["S", "M", "L", "XL"] }),
    ask(
      "referees",
      "People who can speak for you",
      "heading",
      repeat(
        3,
        "Add a person",
        ask("referee_name", "Name", "text", { required }),
        ask("referee_email", "Their email", "email"),
      ),
    ),
  ]),
  starter("trader", "Trader application", "Sell food, drink or goods at the event", "vendor_application", [
    ask("business_name", "Business name", "text", { required }),
    yourName("contact_name"),
    EMAIL,
    ask("kind", "What do you sell?", "radio", { required, choices: ["Food", "Drink", "Goods"] }),
    ask("hygiene", "Food hygiene certificate", "file", { required, settings: onlyIf("kind", "food") }),
    ask("offering", "Menu or products", "textarea"),
    ask("signature", "Sign to confirm these details", "signature", { required }),
  ]),
  starter("press", "Press accreditation", "Apply to cover the event", "press_accreditation", [
    yourName("name"),
    EMAIL,
    ask("outlet_name", "Publication or outlet", "text", { required }),
    ask("role", "What will you do?", "select_multi", { choices: ["Write", "Photograph", "Film"] }),
    ask("commission", "Letter of commission", "file"),
  ]),
  starter("act", "Apply to play", "Tell us about your act", "act_application", [
    ask("act_name", "Act name", "text", { required }),
    yourName("contact_name"),
    EMAIL,
    ask("genre", "Genre"),
    ask("pitch", "About the act", "textarea", { required }),
    ask("links", "Where can we hear you?", "textarea", { description: "One link to a line" }),
  ]),
  starter("talk", "Talk proposal", "Suggest a talk, panel or workshop", "talk_application", [
    ask("title", "Talk title", "text", { required }),
    yourName("speaker_name"),
    EMAIL,
    ask("abstract", "What is it about?", "textarea", { required }),
    ask("format", "Format", "radio", { choices: ["Talk", "Panel", "Workshop"] }),
    ask("duration", "Length in minutes", "number", { settings: { min: 5, max: 180 } }),
  ]),
  starter("guest_list", "Guest list request", "Ask for a place on the guest list", null, [
    yourName("full_name"),
    EMAIL,
    ask("reason", "Who invited you?"),
    ask(
      "guests",
      "Who is coming with you?",
      "heading",
      repeat(4, "Add a guest", ask("guest_name", "Name", "text", { required })),
    ),
  ]),
];
