/* oxlint-disable jsx-a11y/interactive-supports-focus -- the toolbar's buttons take the focus */
import { useEditorState, type ChainedCommands, type Editor } from "@tiptap/react";
import {
  Bold,
  Clapperboard,
  Heading,
  ImagePlus,
  Italic,
  Link,
  List,
  ListOrdered,
  Redo2,
  RemoveFormatting,
  TextAlignCenter,
  TextQuote,
  Underline,
  Undo2,
  type LucideIcon,
} from "lucide-react";
import { useState, type KeyboardEvent } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";

/**
 * One button, as data. `Toolbar` draws a list of these and finds each by its index.
 */
interface Tool {
  /**
   * Serves as the React key and as the end of the text key, so "undo" is read from
   * `richText.undo`. It has to be unique within the list.
   */
  name: string;
  Drawing: LucideIcon;
  /**
   * Called on a click. The buttons prevent the default of mousedown, so the selection in the text
   * is still there by then.
   */
  run: () => void;
  /** The mark or node that shows the button pressed. */
  marks?: string | Record<string, string>;
  /**
   * Sets the button a little apart from the one before it, on wider screens.
   */
  startsGroup?: boolean;
}

interface ToolbarProps {
  editor: Editor;
  /** Offers only undo and redo. */
  isPlain: boolean;
  onLink: () => void;
  /**
   * Without this callback the picture button is left out, and likewise the player button without
   * `onMedia`.
   */
  onImage?: () => void;
  onMedia?: () => void;
}

/**
 * Puts the tools together in the order in which they are drawn, which is also the order of the
 * arrow keys.
 */
function toolsOf({ editor, isPlain, onLink, onImage, onMedia }: ToolbarProps): Tool[] {
  // Wraps one editing step so that the caret's place in the text gets the focus again before the
  // step runs. Nothing is executed until `run()`.
  const command = (build: (chain: ChainedCommands) => ChainedCommands) => () => build(editor.chain().focus()).run();
  // Used by both kinds of toolbar. In a plain one undo comes first, so there is no group before it
  // to stand apart from.
  const history = [
    { name: "undo", Drawing: Undo2, run: command((chain) => chain.undo()), startsGroup: !isPlain },
    { name: "redo", Drawing: Redo2, run: command((chain) => chain.redo()) },
  ];
  if (isPlain) return history;
  return [
    { name: "bold", Drawing: Bold, marks: "bold", run: command((chain) => chain.toggleBold()) },
    { name: "italic", Drawing: Italic, marks: "italic", run: command((chain) => chain.toggleItalic()) },
    { name: "underline", Drawing: Underline, marks: "underline", run: command((chain) => chain.toggleUnderline()) },
    { name: "clearFormatting", Drawing: RemoveFormatting, run: command((chain) => chain.unsetAllMarks().clearNodes()) },
    {
      name: "heading",
      Drawing: Heading,
      marks: "heading",
      run: command((chain) => chain.toggleHeading({ level: 2 })),
      startsGroup: true,
    },
    { name: "bulletList", Drawing: List, marks: "bulletList", run: command((chain) => chain.toggleBulletList()) },
    {
      name: "orderedList",
      Drawing: ListOrdered,
      marks: "orderedList",
      run: command((chain) => chain.toggleOrderedList()),
    },
    { name: "quote", Drawing: TextQuote, marks: "blockquote", run: command((chain) => chain.toggleBlockquote()) },
    {
      name: "alignCenter",
      Drawing: TextAlignCenter,
      marks: { textAlign: "center" },
      run: command((chain) => chain.toggleTextAlign("center")),
    },
    { name: "link", Drawing: Link, marks: "link", run: onLink, startsGroup: true },
    ...(onImage ? [{ name: "image", Drawing: ImagePlus, run: onImage }] : []),
    ...(onMedia ? [{ name: "media", Drawing: Clapperboard, run: onMedia }] : []),
    ...history,
  ];
}

/** One stop for the Tab key; the arrow keys move between its buttons. */
export function Toolbar(props: ToolbarProps) {
  const { t } = useTranslation();
  const { editor } = props;
  const tools = toolsOf(props);
  // Index of the one button that Tab can reach. It follows the focus, so Tab comes back to the
  // button that was used last.
  const [reachable, setReachable] = useState(0);
  const pressed = useEditorState({
    editor,
    // Gives one entry per tool, in the same order as `tools`. For a tool without marks it is
    // undefined, which leaves `aria-pressed` off, so undo isn't announced as a switch.
    selector: () => tools.map(({ marks }) => (marks ? editor.isActive(marks) : undefined)),
  });

  function moveFocus(event: KeyboardEvent<HTMLElement>): void {
    // The targets may lie one step outside the list, and -1 stands for the last button.
    const moves: Partial<Record<string, number>> = {
      ArrowRight: reachable + 1,
      ArrowLeft: reachable - 1,
      Home: 0,
      End: -1,
    };
    const next = moves[event.key];
    // Compared with undefined because 0 is a real target. Other keys, Tab among them, keep their
    // usual effect.
    if (next === undefined) return;
    event.preventDefault();
    // Wraps at both ends: with 14 tools, ArrowRight on the last gives 14 % 14 = 0, and ArrowLeft
    // on the first gives -1, which `at` counts from the end. `reachable` changes through the
    // button's `onFocus`, not here.
    [...event.currentTarget.querySelectorAll("button")].at(next % tools.length)?.focus();
  }

  return (
    <div
      role="toolbar"
      aria-label={t("richText.toolbar")}
      onKeyDown={moveFocus}
      className="tw:flex tw:shrink-0 tw:flex-wrap tw:gap-0.5 tw:border-b tw:border-line tw:bg-canvas tw:p-1"
    >
      {tools.map(({ name, Drawing, run, startsGroup }, index) => (
        <button
          key={name}
          type="button"
          title={t(`richText.${name}`)}
          aria-label={t(`richText.${name}`)}
          aria-pressed={pressed[index]}
          tabIndex={index === reachable ? 0 : -1}
          onFocus={() => setReachable(index)}
          onMouseDown={(event) => event.preventDefault()}
          onClick={run}
          className={cn(
            "tw:grid tw:size-7 tw:shrink-0 tw:place-items-center tw:rounded-tag tw:text-ink-soft tw:-outline-offset-2 tw:hover:bg-sunken tw:hover:text-ink tw:aria-pressed:bg-accent-soft tw:aria-pressed:text-accent tw:pointer-coarse:size-10",
            startsGroup && "tw:sm:ml-2",
          )}
        >
          <Drawing aria-hidden size={16} />
        </button>
      ))}
    </div>
  );
}
