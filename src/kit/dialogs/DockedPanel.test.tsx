/*
 * Covers how docked panels share the window's right edge and how they behave beside an open
 * dialog. TwoPanels holds the widths and the open flags, so a resize or a close passes through its
 * state before the page's room and the second panel's offset are read again.
 */
import { screen } from "@testing-library/react";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { showPiece } from "@/test/piece";
import { BaseModal } from "./BaseModal";
import { DockedPanel } from "./DockedPanel";

function TwoPanels() {
  const [width, setWidth] = useState(400);
  const [isFirstOpen, setFirstOpen] = useState(true);
  const [isSecondOpen, setSecondOpen] = useState(true);
  return (
    <>
      {isFirstOpen && (
        <DockedPanel
          title="First"
          width={width}
          grip={{ label: "Width", onResize: setWidth }}
          onClose={() => setFirstOpen(false)}
        />
      )}
      {isSecondOpen && (
        <DockedPanel title="Second" width={350} closeLabel="Close second" onClose={() => setSecondOpen(false)} />
      )}
    </>
  );
}

/**
 * An empty text means that the variable isn't set on the root element.
 */
const room = () => document.documentElement.style.getPropertyValue("--docked-width");

test("panels stand side by side, and the page's room follows their widths and their closing", async () => {
  // Wide enough to dock, and half of it is 720, so neither 400 nor 350 is cut down.
  vi.stubGlobal("innerWidth", 1440);
  const { user } = await showPiece(<TwoPanels />);
  const second = await screen.findByRole("complementary", { name: "Second" });
  // The room is 400 + 350 = 750, and the second panel starts where the first ends, 400 from the
  // edge.
  expect([room(), second.style.right]).toEqual(["750px", "400px"]);

  screen.getByRole("separator", { name: "Width" }).focus();
  await user.keyboard("{ArrowLeft}");
  // One press of the left arrow adds 20 to the first panel: 420 + 350 = 770.
  expect([room(), second.style.right]).toEqual(["770px", "420px"]);

  // The focus is still on the first panel's grip, so Escape bubbles to that panel alone and the
  // second moves to the edge.
  await user.keyboard("{Escape}");
  expect([room(), second.style.right]).toEqual(["350px", "0px"]);
  await user.click(screen.getByRole("button", { name: "Close second" }));
  expect(room()).toBe("");
});

test("a panel stays usable beside a dialog, which Escape in the panel leaves open", async () => {
  vi.stubGlobal("innerWidth", 1440);
  const onCloseDialog = vi.fn();
  const { user } = await showPiece(
    <>
      <TwoPanels />
      <BaseModal isOpen title="Dialog" onClose={onCloseDialog} />
    </>,
  );
  // closest also looks at the panel itself, so neither it nor an ancestor may be inert.
  expect(screen.getByRole("complementary", { name: "First" }).closest("[inert]")).toBeNull();
  screen.getByRole("separator", { name: "Width" }).focus();
  await user.keyboard("{Escape}");
  expect(screen.queryByRole("complementary", { name: "First" })).toBeNull();
  expect(onCloseDialog).not.toHaveBeenCalled();
});
