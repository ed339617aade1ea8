// The text of an item of news, in the card and in the list.
import './words.css'

/** Line by line, so that a point which is too long goes on below its own words. */
export const NewsWords = ({ text }: { text: string }) =>
  text.split('\n').map((line, at) => (
    <p key={at} className={`news-line ${line.startsWith('- ') ? 'point' : ''}`}>
      {line}
    </p>
  ))
