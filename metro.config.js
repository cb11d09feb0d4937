const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

/** The schema library brings its own messages in 60 languages; the app has its catalogues. */
const isForeignWords = (from, name) => /[/\\]zod[/\\]/.test(from) && /\/locales\/index\.c?js$/.test(name);

config.resolver.resolveRequest = (context, name, platform) =>
  isForeignWords(context.originModulePath, name)
    ? { type: 'empty' }
    : context.resolveRequest(context, name, platform);

/** A module runs when something of it is first used: the first screen needs few of them. */
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });

module.exports = config;
