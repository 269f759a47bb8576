/** Who leafs through records presses as fast as a double click, and finds a new button in each record's panel. */
const CONTROL = "button:not([data-leafs]), a, [role^=menuitem]";

/**
 * A double click is meant for one control. Where its first half takes a row away, the second would press what has moved
 * up to its place: the next person's "Approve".
 */
export function dropStrayClicks(): void {
  let pressed: Element | null = null;
  document.addEventListener(
    "click",
    (click) => {
      const control = click.target instanceof Element ? click.target.closest(CONTROL) : null;
      if (click.detail < 2) pressed = control;
      else if (control && control !== pressed) {
        click.preventDefault();
        click.stopPropagation();
      }
    },
    true,
  );
}
