export interface Recipient {
  firstName: string;
  lastName: string;
  email: string;
}

/** The part of a form that says who gets something: one person who is typed in, or many from a file. */
export interface RecipientValues {
  recipients_mode: "form" | "csv";
  recipient: Recipient;
  recipients: Recipient[];
}

export const NO_RECIPIENTS: RecipientValues = {
  recipients_mode: "form",
  recipient: { firstName: "", lastName: "", email: "" },
  recipients: [],
};

export const recipientsOf = ({ recipients_mode, recipient, recipients }: RecipientValues): Recipient[] =>
  (recipients_mode === "csv" ? recipients : [recipient]).map(({ firstName, lastName, email }) => ({
    firstName: firstName.trim(),
    lastName: lastName.trim(),
    email: email.trim(),
  }));

export const fullNameOf = ({ firstName, lastName }: Recipient): string => `${firstName} ${lastName}`.trim();

export const holderOf = (person: Recipient) => ({ name: fullNameOf(person), email: person.email });
