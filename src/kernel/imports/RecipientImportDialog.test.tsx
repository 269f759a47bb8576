/*
 * Checks the recipient import from a file's raw bytes to the list handed to `onImport`. The first
 * two tables call `readRecipientFile` and `decodeText` without rendering anything, and pin how
 * headings, delimiters and encodings are understood. The later tests render the dialog, put a file
 * into its input and look at what the mock received. Reading is asynchronous, so they first wait
 * for the OK button, which comes with the results.
 */
import { fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { isValidEmail } from "@/kit/values/email-address";
import { showPiece } from "@/test/piece";
import { loadTexts } from "@/test/texts";
import { decodeText, readRecipientFile, type RecipientLayout } from "./recipient-file";
import { RecipientImportDialog } from "./RecipientImportDialog";

const layout: RecipientLayout<{ name: string; email: string }> = {
  columns: [
    { name: "first_name", label: "Vorname" },
    { name: "last_name", label: "Nachname" },
    { name: "email", label: "Adresse" },
  ],
  read: ([first, last, email = ""]) => ({ name: `${first} ${last}`, email }),
  check: ({ email }) => ({ email: !isValidEmail(email) && "Please check this" }),
  keyOf: ({ name, email }) => [name, email],
};

// A column without a heading is taken from its usual place unless another column was found there.
// Under "Vorname,Adresse" the address holds place 1, so the last name stays empty; under
// "vorname;nachname;x" place 2 is free and counts as the address. The "@" keeps
// "Ann,Glastonbury,…" from being a header, though "Glastonbury" contains "last".
test.each([
  ["First Name,Last Name,Email\nAnn,Lee,a@b.example", "Ann|Lee|a@b.example"],
  ["\uFEFFvorname;nachname;x\n\n ; ; \nAnn;Lee;a@b.example\n", "Ann|Lee|a@b.example"],
  ["Vorname,Adresse\nAnn,a@b.example", "Ann||a@b.example"],
  ["Nachname,Vorname,Mail\nLee,Ann,a@b.example", "Ann|Lee|a@b.example"],
  ["Name;Vorname;E-Mail\nLee;Ann;a@b.example", "Ann|Lee|a@b.example"],
  ["Titel;Vorname;Nachname;E-Mail\nDr;Ann;Lee;a@b.example", "Ann|Lee|a@b.example"],
  ["Vorname,Nachname,Adresse,Tag 1\nAnn,Lee,a@b.example,Crew", "Ann|Lee|a@b.example|Crew"],
  ["Name,Role,Email\nAnn van Lee,Stage manager,a@b.example", "Ann van|Lee|a@b.example"],
  ["Name,Email\nAnn,a@b.example", "Ann||a@b.example"],
  ["Full name,Role,Status,Email\nAnn Lee,Steward,Accepted,a@b.example", "Ann|Lee|a@b.example|Accepted"],
  ["Forename,Name,Email\nAnn,van Lee,a@b.example", "Ann|van Lee|a@b.example"],
  ["Ann,Glastonbury,ann@email.example", "Ann|Glastonbury|ann@email.example"],
  [new Uint8Array([0x5a, 0x6f, 0xeb]), "Zoë||"],
])("the file %j holds one row", async (contents, cells) => {
  const rows = await readRecipientFile(new Blob([contents]), layout.columns);
  expect(rows.map((row) => row.cells.join("|"))).toEqual([cells]);
});

// A wrong encoding must be rejected before windows-1252 gets its turn. In Shift_JIS 0xEB needs a
// second byte, so "Zoë" fails there; as windows-1251 "Müller" has one Cyrillic letter where three
// in a row are required.
test.each([
  ["ja", [0x93, 0x63, 0x92, 0x86], "田中"],
  ["ja", [0x5a, 0x6f, 0xeb], "Zoë"],
  ["ru", [0xc0, 0xed, 0xed, 0xe0], "Анна"],
  ["ru", [0x4d, 0xfc, 0x6c, 0x6c, 0x65, 0x72], "Müller"],
  ["ja", [0xff, 0xfe, 0x30, 0x75, 0x2d, 0x4e], "田中"],
  ["en-GB", [0x00, 0x5a, 0x00, 0x6f, 0x00, 0xeb], "Zoë"],
])("a file that Windows has saved keeps its names, read in %s: %j", async (language, bytes, name) => {
  await loadTexts([], language);
  expect(decodeText(new Uint8Array(bytes).buffer)).toBe(name);
});

test("good rows take their earlier ones' place at once, and the others join them as they are mended", async () => {
  const [onImport, onClose] = [vi.fn(), vi.fn()];
  const di = { name: "Di Oz", email: "di@b.example" };
  const recipients = [{ name: "Ann Lee", email: "A@b.example" }, di];
  const { user } = await showPiece(<RecipientImportDialog {...{ layout, recipients, onImport, onClose }} />);
  // The contents are the same for both names, so the name alone decides the refusal.
  const choose = (name: string) =>
    fireEvent.change(document.querySelector("input[type=file]")!, {
      target: { files: [new File(["Ann,Lee,a@b.example\nBo,Ng,bo\nCy,Ito,cy"], name)] },
    });
  choose("guests.xlsx");
  await screen.findByText("Please upload a CSV file instead of an Excel format file");
  choose("guests.csv");
  await user.click(await screen.findByRole("button", { name: "OK" }));
  // Comparing all calls also shows that the refused workbook imported nothing.
  expect(onImport.mock.calls).toEqual([[[di, { name: "Ann Lee", email: "a@b.example" }]]]);

  screen.getByRole("button", { name: "Import 2 Rows" });
  for (const name of ["bo", "cy"]) {
    // In the second round this proves that one mended row doesn't close the dialog while another
    // is left.
    expect(onClose).not.toHaveBeenCalled();
    await user.type(screen.getByDisplayValue(name), "@b.example");
    await user.click(screen.getByRole("button", { name: "Import Row" }));
    expect(onImport.mock.lastCall![0].at(-1)).toMatchObject({ email: `${name}@b.example` });
  }
  expect(onClose).toHaveBeenCalled();
});

// In the first list Ann and Bo both appear, so their old entries go. The second lacks Bo, so only
// an entry with the same person and type would be replaced, and "Ann Seat" stays beside "Ann VIP".
test.each([
  ["of everybody from before replaces their types, too", "Ann,VIP\nBo,Seat", ["Ann VIP", "Bo Seat"]],
  ["of others leaves what somebody gets besides", "Ann,VIP\nCy,Seat", ["Ann Seat", "Bo Seat", "Ann VIP", "Cy Seat"]],
])("a list %s", async (_, contents, expected) => {
  const onImport = vi.fn();
  const typed: RecipientLayout<string> = {
    columns: layout.columns,
    read: ([name, type]) => `${name} ${type}`,
    check: () => ({}),
    keyOf: (guest) => [guest.split(" ")[0]!],
    typeOf: (guest) => guest.split(" ")[1]!,
  };
  const recipients = ["Ann Seat", "Bo Seat"];
  await showPiece(<RecipientImportDialog layout={typed} onClose={vi.fn()} {...{ recipients, onImport }} />);
  fireEvent.change(document.querySelector("input[type=file]")!, {
    target: { files: [new File([contents], "guests.csv")] },
  });
  await screen.findByRole("button", { name: "OK" });
  expect(onImport).toHaveBeenCalledWith(expected);
});
