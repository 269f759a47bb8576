/*
 * Drives the real designer in a browser-like page to pin down how its history treats a parent's
 * value and how it shows risky markup. `Composer` plays the parent: it holds the value, hands back
 * a copy of each change, and can replace the document from outside. The first test counts blocks
 * and `onChange` calls along that loop; the second renders the same proposal read-only.
 */
import { screen } from "@testing-library/react";
import { useState } from "react";
import { expect, it, vi } from "vitest";
import { showPiece } from "@/test/piece";
import { press } from "@/test/screen";
import { createBlock, type EmailDesignDocument } from "../design-document";
import { Designer } from "./Designer";

const html =
  '<p>Hi {first_name}<script>run()</script> <a href="javascript:run()">here</a><img src=x onerror="run()"></p>';
const PROPOSAL = { blocks: [createBlock("text", {}, { html })] };
const TEXTS = { catalogues: ["emailDesigner"] };
const blockCount = () => document.querySelectorAll("[data-designer-block]").length;

function Composer({ onChange }: { onChange: () => void }) {
  const [value, setValue] = useState<EmailDesignDocument | null>(null);
  return (
    <>
      <button onClick={() => setValue(PROPOSAL)}>Propose</button>
      <Designer
        mode="content"
        brandId="10"
        designId="1"
        value={value}
        onChange={(next) => {
          onChange();
          // The clone has equal content but a new identity, so the designer must recognise its own
          // report by content or it would gain a further undo step.
          setValue(structuredClone(next));
        }}
      />
    </>
  );
}

it("shows content in its design, reports only the user's changes, and undoes a document that was handed in", async () => {
  const onChange = vi.fn();
  await showPiece(<Composer onChange={onChange} />, TEXTS);
  await press("Start with the basics");
  await screen.findByText(/12 Lantern Lane/, {}, { timeout: 10_000 });
  expect(screen.queryByRole("button", { name: "Add Footer" })).toBeNull();
  await press("Propose");
  // The single call comes from the starter blocks; the proposal leaves one block and isn't
  // reported back.
  expect([blockCount(), onChange.mock.calls.length]).toEqual([1, 1]);
  await press("2 things to check");
  await screen.findByText(/This text holds a script/);
  await press("Undo");
  // The proposal is one step: the first undo restores the three starter blocks, the second the
  // empty start.
  expect(blockCount()).toBe(3);
  await press("Undo");
  expect(blockCount()).toBe(0);
});

it("draws nothing of a text that could run, and only selects while it is read-only", async () => {
  const { user } = await showPiece(<Designer readOnly mode="content" brandId="10" value={PROPOSAL} />, TEXTS);
  const block = await screen.findByRole("group", { name: /^Text/ });
  // The placeholder reads as its label, and the link leaves only its word.
  expect(block.textContent).toBe("Hi First name here");
  expect(block.querySelector("a, img, script")).toBeNull();
  await user.click(block);
  await user.keyboard("{Delete}");
  expect(block.isConnected).toBe(true);
});
