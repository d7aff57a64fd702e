"""A file for each service; ../__main__.py tells what it holds."""
