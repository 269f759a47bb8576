/**
 * Who leafs through records presses as fast as a double click, and finds a new button in each record's panel. Who moves a
 * section by several places is as fast.
 */
const CONTROL = "button:not([data-leafs]), a, [role^=menuitem], label, input";

/** Nobody sees what has come under the mouse, and takes the finger back, any faster. */
const NOTICED_MS = 400;
const FINGER_WIDTH = 24;

/** A label stands for its field. */
function controlAt({ target }: Event): Element | null {
  const control = target instanceof Element ? target.closest(CONTROL) : null;
  return control instanceof HTMLLabelElement ? control.control : control;
}

/**
 * A double click is meant for one control. Where its first half takes a row away, the second would press what has moved
 * up to its place: the next person's "Approve". Where it closes a list, that would be the switch below. So would a click
 * that is on its way when a colleague takes the row away. What changes something is done once by a double click: its
 * second half would send the email again, or take the change back.
 */
export function dropStrayClicks(): void {
  let pressed: Element | null = null;
  /** What the mouse was last moved to. Whoever scrolls brings it to the mouse instead. */
  let aimed: Element | null = null;
  let came: { control: Element | null; at: number } | undefined;
  const listen = <Name extends keyof DocumentEventMap>(name: Name, listener: (event: DocumentEventMap[Name]) => void) =>
    document.addEventListener(name, listener, true);

  // The browser tells of what has come under a mouse that rests, but of no move.
  listen("pointermove", (move) => void (move.pointerType === "mouse" && (aimed = controlAt(move))));
  listen("pointerover", (over) => {
    if (over.pointerType === "mouse") came = { control: controlAt(over), at: over.timeStamp };
  });
  listen("scroll", () => void (aimed = null));

  // On iPhones and iPads every tap says that it is the first. A tap on a label can make two clicks, so fingers count.
  let finger: PointerEvent | undefined;
  let clickedAt = -Infinity;
  let isSecondTap = false;
  const countTap = (press: MouseEvent) => {
    if (isSecondTap && press.detail === 1) Object.defineProperty(press, "detail", { value: 2 });
  };
  listen("pointerdown", (down) => {
    const moved = finger ? Math.hypot(down.clientX - finger.clientX, down.clientY - finger.clientY) : Infinity;
    isSecondTap = down.pointerType !== "mouse" && down.timeStamp - clickedAt < NOTICED_MS && moved < FINGER_WIDTH;
    finger = down;
  });
  listen("mousedown", countTap);

  listen("click", (click) => {
    countTap(click);
    clickedAt = click.timeStamp;
    const control = controlAt(click);
    const isSecondHalf = click.detail > 1 && (control !== pressed || !!control?.matches("[data-confirms]"));
    const isOther = click.detail === 1 && !!aimed && control !== aimed;
    const hasJustCome = isOther && control === came?.control && click.timeStamp - came.at < NOTICED_MS;
    if (click.detail < 2) pressed = control;
    if (!control || !(isSecondHalf || hasJustCome)) return;
    click.preventDefault();
    click.stopPropagation();
  });
}
