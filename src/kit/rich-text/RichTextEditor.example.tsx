/*
 * Shows the editor in two setups side by side, each with its HTML in a state of its own. The first
 * starts from formatted text and is given callbacks for pictures and players; the second is a text
 * message with a limit of 480 characters and starts empty.
 */
import { useState } from "react";
import { FormControl } from "../form/FormControl";
import { RichTextEditor } from "./RichTextEditor";

/**
 * Has a heading, bold words, a link and a list, which the toolbar shows as pressed buttons.
 */
const ABOUT =
  '<h2>Three nights by the water</h2><p>Bring <strong>warm clothes</strong> and read the <a href="https://example.com">house rules</a>.</p><ul><li>Doors at seven</li><li>Last boat at midnight</li></ul>';

export default function RichTextEditorExample() {
  const [about, setAbout] = useState(ABOUT);
  const [text, setText] = useState("");
  return (
    <div className="tw:grid tw:gap-5 tw:md:grid-cols-2">
      <FormControl label="Description" htmlFor="description">
        <RichTextEditor
          id="description"
          value={about}
          onChange={setAbout}
          uploadImage={async (file) => URL.createObjectURL(file)}
          resolveMedia={async () => ""}
        />
      </FormControl>
      <FormControl label="Text message" htmlFor="text-message">
        <RichTextEditor
          id="text-message"
          smsField
          charLimit={480}
          placeholder="Enter your message"
          value={text}
          onChange={setText}
        />
      </FormControl>
    </div>
  );
}
