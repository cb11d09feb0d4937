import { createRequire } from 'node:module';
import PDFDocument from 'pdfkit';

export interface Entry {
  question: string;
  hint?: string;
  /** "none" tells in grey that there is no answer. */
  answer:
    | { kind: 'text' | 'ticked' | 'none'; text: string }
    | { kind: 'photo' | 'signature'; bytes: Uint8Array };
}

interface Report {
  business: string;
  /** The business's own, as "#rrggbb". */
  colour: string | null;
  title: string;
  made: string;
  facts: { name: string; value: string }[];
  entries: Entry[];
  page(number: number, total: number): string;
}

const INK = '#1c2530';
const GREY = '#66707c';
const LINE = '#dfe3e8';
const LEFT = 50;
const WIDTH = 495;
const BOTTOM = 770;
const ANSWER = { x: 305, width: 240 };
/** A text longer than this may begin on one page and end on the next. */
const LONGEST_WHOLE = 80;
const PICTURES = { photo: { width: 240, height: 180 }, signature: { width: 170, height: 64 } };

const fileOf = createRequire(import.meta.url).resolve;
const REGULAR = fileOf('@expo-google-fonts/noto-sans/400Regular/NotoSans_400Regular.ttf');
const STRONG = fileOf('@expo-google-fonts/noto-sans/600SemiBold/NotoSans_600SemiBold.ttf');

/** A filled-in form on paper (A4): who it is from, what it is about, and a row for each question. */
export async function makeReport(report: Report): Promise<Uint8Array<ArrayBuffer>> {
  const doc = new PDFDocument({
    size: 'A4',
    margins: { top: 50, left: LEFT, right: LEFT, bottom: 842 - BOTTOM },
    bufferPages: true,
    font: REGULAR,
    info: { Title: report.title, Author: report.business },
  });
  const write = (text: string, x: number, y: number, width: number, size: number, font = REGULAR) =>
    doc.font(font).fontSize(size).text(text, x, y, { width, lineGap: 1.5 });
  const rule = (y: number, colour = LINE, thickness = 0.5) =>
    doc.rect(LEFT, y, WIDTH, thickness).fill(colour).fillColor(INK);

  doc.fillColor(GREY);
  doc.fontSize(9).text(report.made, LEFT, 52, { width: WIDTH, align: 'right' });
  doc.fillColor(INK);
  write(report.business, LEFT, 47, 330, 13, STRONG);
  rule(doc.y + 7, report.colour ?? INK, 2);
  write(report.title, LEFT, doc.y + 28, WIDTH, 22, STRONG);
  let y = doc.y + 12;
  for (const { name, value } of report.facts) {
    doc.fillColor(GREY);
    write(name, LEFT, y, 95, 10);
    doc.fillColor(INK);
    write(value, LEFT + 100, y, WIDTH - 100, 10);
    y = doc.y + 3;
  }
  y += 14;

  for (const { question, hint, answer } of report.entries) {
    y = startRow(y, rowHeight(question, hint, answer));
    const { page } = doc;
    write(question, LEFT, y, 235, 10.5, STRONG);
    if (hint) {
      doc.fillColor(GREY);
      write(hint, LEFT, doc.y, 235, 9);
      doc.fillColor(INK);
    }
    const questionEnd = doc.y;
    writeAnswer(answer, y);
    // A long answer may have run on to the next page.
    y = (doc.page === page ? Math.max(questionEnd, doc.y) : doc.y) + 9;
  }
  rule(y);

  /** How much of the page the row needs to begin there. */
  function rowHeight(question: string, hint: string | undefined, answer: Entry['answer']): number {
    const heightOf = (text: string, width: number, size: number, font = REGULAR) =>
      doc.font(font).fontSize(size).heightOfString(text, { width, lineGap: 1.5 });
    const asked = heightOf(question, 235, 10.5, STRONG) + (hint ? heightOf(hint, 235, 9) : 0);
    const answered =
      'bytes' in answer
        ? PICTURES[answer.kind].height
        : Math.min(heightOf(answer.text, ANSWER.width, 10.5), LONGEST_WHOLE);
    return Math.max(asked, answered);
  }

  /** Draws the line above a row and gives its first line's place: on a new page when it doesn't fit here. */
  function startRow(y: number, height: number): number {
    const isFull = y + 9 + height > BOTTOM && y > 60;
    if (isFull) {
      rule(y);
      doc.addPage();
    }
    const top = isFull ? 50 : y;
    rule(top);
    return top + 9;
  }

  function writeAnswer(answer: Entry['answer'], y: number) {
    if ('bytes' in answer) {
      const { width, height } = PICTURES[answer.kind];
      doc.x = ANSWER.x;
      doc.y = y;
      doc.image(Buffer.from(answer.bytes), { fit: [width, height] });
      return;
    }
    const isTicked = answer.kind === 'ticked';
    if (isTicked) {
      doc.lineWidth(1.6).strokeColor(INK);
      doc
        .moveTo(ANSWER.x, y + 8)
        .lineTo(ANSWER.x + 3.5, y + 11.5)
        .lineTo(ANSWER.x + 10, y + 3.5)
        .stroke();
    }
    doc.fillColor(answer.kind === 'none' ? GREY : INK);
    write(answer.text, ANSWER.x + (isTicked ? 16 : 0), y, ANSWER.width - (isTicked ? 16 : 0), 10.5);
    doc.fillColor(INK);
  }

  const { count } = doc.bufferedPageRange();
  for (let number = 0; number < count; number += 1) {
    doc.switchToPage(number);
    // The foot lies below the margin, where text would otherwise begin a page of its own.
    doc.page.margins.bottom = 0;
    doc.fillColor(GREY).font(REGULAR).fontSize(8.5);
    doc.text(`${report.business} · ${report.title}`, LEFT, 795, { width: 380, height: 12, ellipsis: true });
    doc.text(report.page(number + 1, count), LEFT, 795, { width: WIDTH, align: 'right' });
  }
  doc.end();
  return new Uint8Array(Buffer.concat(await Array.fromAsync<Buffer>(doc)));
}
